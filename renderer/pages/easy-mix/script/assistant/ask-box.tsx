import { ArrowUp, Square } from 'lucide-react'
import { useI18n } from '../../../../i18n/locale'
import { translate } from '../../../../i18n/translate'
import { Button } from '../../../../ui/kit/button'
import { TextArea } from '../../../../ui/kit/text-fields'
import { useStore } from '../../../../ui/store'
import './ask-box.css'
import type { ScriptChat } from './script-chat'
import { scriptInAnswer } from './script-in-answer'

async function sendFreeChat(chat: ScriptChat): Promise<void> {
  const question = chat.state.ask.trim()
  if (!question || chat.state.thinking) return
  chat.set({ ask: '' })
  await chat.run(
    question,
    (reason) => translate('scriptAssistant.requestFailed', { reason }),
    async (signal) => {
      const answer = await window.remix.aiChat(question)
      const script = scriptInAnswer(answer)
      await (script.length ? chat.typeOutTable(script, 'question', signal) : chat.typeOutText(answer, signal))
    },
  )
}

export function AskBox({ id, chat }: { id: string; chat: ScriptChat }) {
  const { t } = useI18n()
  const ask = useStore(chat, (state) => state.ask)
  const thinking = useStore(chat, (state) => state.thinking)
  return (
    <div className="script-ask">
      <TextArea
        id={id}
        rows={3}
        value={ask}
        placeholder={t('scriptAssistant.askPlaceholder')}
        aria-label={t('scriptAssistant.askPlaceholder')}
        onChange={(event) => chat.set({ ask: event.target.value })}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
          event.preventDefault()
          void sendFreeChat(chat)
        }}
      />
      {thinking ? (
        <Button
          variant="secondary"
          aria-label={t('scriptAssistant.cancel')}
          title={t('scriptAssistant.cancel')}
          data-testid="script-ai-ask-send"
          onClick={() => chat.cancel()}
        >
          <Square className="i i-12 i-fill" />
        </Button>
      ) : (
        <Button
          aria-label={t('scriptAssistant.send')}
          disabled={!ask.trim()}
          data-testid="script-ai-ask-send"
          onClick={() => void sendFreeChat(chat)}
        >
          <ArrowUp className="i" />
        </Button>
      )}
    </div>
  )
}
