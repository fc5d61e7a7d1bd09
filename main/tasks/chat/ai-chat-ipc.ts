import { objects } from '../../../bridge/objects'
import { handle } from '../../core/channels'
import { sendAiChat } from './ai-chat'

export const registerAiChatIpc = (): void => handle(objects.aiChat.send, (_page, request) => sendAiChat(request))
