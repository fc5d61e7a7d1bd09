import type { ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { HoverPopover } from '../../../ui/kit/hover-popover'

export interface HistoryPromptsProps {
  tasks: readonly ImageGenTask[]
  onUse: (text: string, position: number) => void
}

/** The texts that the pictures were made from: one for all, or one for each product. */
export function HistoryPrompts({ tasks, onUse }: HistoryPromptsProps) {
  const { t } = useI18n()
  const texts = tasks.map(({ instruction }) => instruction?.trim() ?? '')
  const [first = ''] = texts
  if (texts.every((text) => text === first))
    return first && <div className="history-card__prompts">{<Prompt text={first} onUse={() => onUse(first, 0)} />}</div>
  return (
    <ol className="history-card__prompts">
      {tasks.map(({ id }, position) => {
        const text = texts[position] ?? ''
        return (
          <li key={id}>
            <span className="num">{position + 1}</span>
            {text ? <Prompt text={text} onUse={() => onUse(text, position)} /> : t('aiImage.noInstruction')}
          </li>
        )
      })}
    </ol>
  )
}

const CLOSE_DELAY_MS = 220

function Prompt({ text, onUse }: { text: string; onUse: () => void }) {
  const { t } = useI18n()
  return (
    <HoverPopover
      entersOnPress
      label={t('aiImage.prompt')}
      align="start"
      closeDelay={CLOSE_DELAY_MS}
      className="history-pop"
      trigger={
        <button type="button" className="history-card__prompt cut">
          {text}
        </button>
      }
    >
      {(close) => (
        <>
          <p className="scroll">{text}</p>
          <Button
            variant="soft"
            size="sm"
            onClick={() => {
              close()
              onUse()
            }}
          >
            {t('aiImage.usePrompt')}
          </Button>
        </>
      )}
    </HoverPopover>
  )
}
