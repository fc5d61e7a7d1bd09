/*
 * Asks the assistant through the bridge if there is one, otherwise by messages to the parent
 * window. Both ways give the same promise, so callers need not know which was taken.
 */
import type { Bridge } from '../../../../bridge/objects'
import type { AiChatReply, AiChatRequest } from '../../../../common/records/remix'
import { translate } from '../../../i18n/translate'

const FRAME_LIMIT_MS = 120_000

interface FrameReply {
  type?: string
  id?: string
  ok?: boolean
  payload?: AiChatReply
  error?: string
}

/** Without a bridge the page stands in a frame, and the page around it answers. */
export function callAiChat(request: AiChatRequest): Promise<AiChatReply> {
  const { aiChat }: Partial<Bridge> = window
  return aiChat?.send ? aiChat.send(request) : askParentFrame(request)
}

function askParentFrame(request: AiChatRequest): Promise<AiChatReply> {
  // Several questions may be open at once, and each listener hears all replies; the id tells whose
  // reply it is.
  const id = `${Date.now()}_${Math.random().toString(36).slice(2)}`
  return new Promise((resolve, reject) => {
    const end = () => {
      window.removeEventListener('message', take)
      window.clearTimeout(timer)
    }
    const take = ({ source, data }: MessageEvent<FrameReply | null>) => {
      // Other messages are passed over without ending the wait.
      if (source !== window.parent || data?.type !== 'ai-chat-reply' || data.id !== id) return
      end()
      // A reply marked ok but lacking a payload counts as a failure as well.
      if (data.ok && data.payload) resolve(data.payload)
      else reject(new Error(data.error || translate('aiEditor.callFailed')))
    }
    const timer = window.setTimeout(() => {
      end()
      reject(new Error(translate('aiEditor.timeout')))
    }, FRAME_LIMIT_MS)
    // Listening starts before the question goes out, so no reply can be missed.
    window.addEventListener('message', take)
    window.parent.postMessage({ type: 'ai-chat', id, payload: request }, '*')
  })
}
