import type { AiChatReply, AiChatRequest } from '../common/records/remix'
import { plain } from './member'

export const aiChat = { send: plain<(request: AiChatRequest) => AiChatReply>('ai:chat') }
