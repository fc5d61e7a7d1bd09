/*
 * Lets the user write a request about the script's shots and send it. The draft, the messages and
 * the sending flag live in the session, while useShotReference keeps the ticked shots in step with
 * the text. Sending picks the ticked shots from the current script and hands them to sendMessage,
 * whose result comes back through the session. The shot picker opens from the reference in the
 * text or from the keyboard.
 */
import { ArrowUp, Ellipsis } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, type Ref, useImperativeHandle, useRef } from 'react'
import type { AiChatRequest, ShotReply } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { IconButton } from '../../../ui/kit/button'
import { DUPLICATE_CLICK_MESSAGE } from '../../../ui/kit/guarded-action'
import { useStore } from '../../../ui/store'
import { ChipTextField, type ChipTextFieldHandle } from '../../../ui/text-chips/chip-text-field'
import type { TextChip } from '../../../ui/text-chips/text-chips'
import { useToast } from '../../../ui/toast/toast'
import type { EditorSession } from '../editor-session'
import './ai-chat-composer.css'
import { sendMessage, showTip } from './conversation'
import { ConversationPanel } from './conversation-panel'
import { ShotPicker } from './shot-picker'
import { useHoverPanel } from './use-hover-panel'
import { useShotReference } from './use-shot-reference'

export type AiChatShot = AiChatRequest['shots'][number]

export interface AiChatComposerHandle {
  /** Takes the place of what was written. */
  fillBatchRewrite: () => void
}

export interface AiChatComposerProps {
  session: EditorSession
  style: CSSProperties
  /**
   * Has to be in the same order as what readShots returns, since ticks are matched by index in
   * both.
   */
  shotNames: readonly string[]
  /** The shots as they are now, one for each line of the script. */
  readShots: () => AiChatShot[]
  onImportScript: (shots: readonly ShotReply[]) => void
  treskId: string
  ref?: Ref<AiChatComposerHandle>
}

/** The assistant's field, with the conversation above it. */
export function AiChatComposer(props: AiChatComposerProps) {
  const { session, style, shotNames, readShots, onImportScript, treskId, ref } = props
  const { t } = useI18n()
  const { toast } = useToast()
  const { draft, messages, chatStart, isSending } = useStore(session, (state) => state)
  const field = useRef<ChipTextFieldHandle>(null)
  const panel = useRef<HTMLDivElement>(null)
  const picker = useHoverPanel(panel)
  const { ticked, tick, insertTemplate, write, findChips } = useShotReference(session, field, shotNames)
  // Made anew on each render, so the caller's handle fills in the template with the shot names of
  // the latest render.
  useImperativeHandle(ref, () => ({ fillBatchRewrite: insertTemplate }))

  const send = () => {
    if (isSending) return toast(DUPLICATE_CLICK_MESSAGE)
    if (!draft.trim()) return
    // With shots at 0, 1 and 2 and ticks on 0 and 2, the first and third are sent. If none are
    // left, the hint goes into the conversation when there is one; before the first message no
    // panel is drawn, so a toast says it.
    const shots = readShots().filter((_shot, index) => ticked.has(index))
    if (shots.length) void sendMessage(session, shots)
    else if (chatStart) showTip(session, t('aiEditor.fillScriptTip'))
    else toast(t('aiEditor.fillScriptTip'))
  }
  const takeKey = (event: KeyboardEvent) => {
    // Enter also ends the choice of Chinese characters.
    if (event.nativeEvent.isComposing) return
    // Shift+Enter falls through to the field and keeps its usual effect. A plain Enter is held
    // back even if there was nothing to send, so it adds no line break.
    if (event.key === 'Enter' && !event.shiftKey) send()
    else if (event.key === 'ArrowDown' && event.altKey) picker.open()
    else return
    event.preventDefault()
  }

  // Start of the blank that the last click selected. In the template "[输入数量]" runs from 5 to 11:
  // the first click selects that range and remembers 5, the second finds 5 and leaves the caret
  // where it was put, and a third selects again.
  const selectedBlank = useRef<number>(undefined)
  const press = ({ start, end, isOpen }: TextChip) => {
    // Blanks are marked isOpen; the chip without it is the reference to the shots, which is
    // changed in the picker and not by typing.
    if (!isOpen) return picker.open()
    // The first click takes the whole blank, to write over it; the next one puts the caret into it.
    const isSecond = selectedBlank.current === start
    selectedBlank.current = isSecond ? undefined : start
    if (!isSecond) field.current?.selectText(start, end)
  }
  return (
    <div className="ai-composer" style={style} data-tresk-id={treskId} data-tresk-name="textarea(chat-input)">
      {chatStart && <ConversationPanel start={chatStart} messages={messages} onImport={onImportScript} />}
      <div className="ai-composer__box">
        <ChipTextField
          ref={field}
          className="ai-composer__field"
          label={t('aiEditor.composerHint')}
          placeholder={t('aiEditor.composerHint')}
          value={draft}
          onChange={write}
          findChips={findChips}
          onChipClick={press}
          onChipHover={(chip) => (chip && !chip.isOpen ? picker.open() : picker.closeSoon())}
          onKeyDown={takeKey}
        />
        <footer className="ai-composer__foot num">
          {t('aiEditor.charCount', { count: draft.length })}
          <IconButton label={t('aiEditor.send')} className="ai-composer__send" disabled={isSending} onClick={send}>
            {isSending ? <Ellipsis className="i" /> : <ArrowUp className="i" />}
          </IconButton>
        </footer>
      </div>
      {picker.isOpen && (
        <ShotPicker
          ref={panel}
          shotNames={shotNames}
          ticked={ticked}
          onTick={tick}
          onEnter={picker.hold}
          onLeave={picker.closeSoon}
        />
      )}
    </div>
  )
}
