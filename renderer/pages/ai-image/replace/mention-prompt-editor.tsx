import { type KeyboardEvent, type RefObject, useCallback, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { ChipTextField, type ChipTextFieldHandle } from '../../../ui/text-chips/chip-text-field'
import './mention-prompt-editor.css'
import {
  findMentionQuery,
  findMentions,
  type Mention,
  type MentionQuery,
  pictureName,
  toKeptPrompt,
  toShownPrompt,
} from './mention-query'

export interface MentionPromptEditorProps {
  value: string
  onChange: (text: string) => void
  mentions: readonly Mention[]
  onMentionClick?: (number: number) => void
  /** Its chips are marked; 0 for none. */
  activeNumber?: number
  disabled?: boolean
  className?: string
  fieldRef?: RefObject<HTMLDivElement | null>
}

interface OpenMenu extends MentionQuery {
  highlighted: number
  place: DOMRect
}

/** A text that names pictures by number. "@" offers them. */
export function MentionPromptEditor(props: MentionPromptEditorProps) {
  const { onChange, mentions, onMentionClick, activeNumber = 0, disabled, className, fieldRef } = props
  const { t } = useI18n()
  const value = toShownPrompt(props.value)
  const field = useRef<ChipTextFieldHandle>(null)
  const [menu, setMenu] = useState<OpenMenu>()
  const findChips = useCallback((text: string) => findMentions(text, mentions, activeNumber), [mentions, activeNumber])
  const offered = menu ? mentions.filter(({ number }) => String(number).includes(menu.digits)) : []

  const followQuery = () => {
    const text = field.current?.textBeforeCaret()
    const query = text === undefined ? undefined : findMentionQuery(text)
    setMenu((open) => {
      if (!query || !field.current) return undefined
      const isSame = open?.at === query.at && open.digits === query.digits
      return { ...query, highlighted: isSame ? open.highlighted : 0, place: field.current.placeOf(query.at) }
    })
  }
  const take = (mention: Mention | undefined) => {
    if (!menu || !mention) return
    const end = field.current?.textBeforeCaret()?.length ?? menu.at + 1 + menu.digits.length
    setMenu(undefined)
    field.current?.replaceText(menu.at, end, `${pictureName(mention.number)} `)
  }
  const chooseByKey = (event: KeyboardEvent) => {
    if (!menu || !offered.length || event.nativeEvent.isComposing) return
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (step) setMenu({ ...menu, highlighted: (menu.highlighted + step + offered.length) % offered.length })
    else if (event.key === 'Enter' || event.key === 'Tab') take(offered[menu.highlighted])
    else if (event.key === 'Escape') setMenu(undefined)
    else return
    event.preventDefault()
  }

  return (
    <>
      <div className={classNames('mention-editor', className)}>
        <ChipTextField
          ref={field}
          fieldRef={fieldRef}
          label={t('aiImage.promptEditor')}
          placeholder={t('aiImage.promptPlaceholder', { one: pictureName(1), two: pictureName(2) })}
          value={value}
          onChange={(text) => onChange(toKeptPrompt(text))}
          findChips={findChips}
          onInput={followQuery}
          onKeyDown={chooseByKey}
          onCaretTaken={() => setMenu(undefined)}
          onChipClick={onMentionClick && ((chip) => onMentionClick(numberAt(value, chip.start)))}
          disabled={disabled}
        />
      </div>
      {menu && offered.length > 0 && (
        <MentionMenu
          menu={menu}
          mentions={offered}
          onHighlight={(highlighted) => setMenu({ ...menu, highlighted })}
          onTake={take}
        />
      )}
    </>
  )
}

const numberAt = (text: string, start: number) => Number(/^\D+(\d+)/.exec(text.slice(start))?.[1] ?? 0)

const ROW_HEIGHT = 32
const MENU_WIDTH = 240
const EDGE = 8

interface MentionMenuProps {
  menu: OpenMenu
  mentions: readonly Mention[]
  onHighlight: (index: number) => void
  onTake: (mention: Mention) => void
}

function MentionMenu({ menu: { place, highlighted }, mentions, onHighlight, onTake }: MentionMenuProps) {
  const { t, fromChinese } = useI18n()
  const height = mentions.length * ROW_HEIGHT + EDGE
  const isBelow = place.bottom + height + EDGE < window.innerHeight
  const left = Math.min(place.left, window.innerWidth - MENU_WIDTH - EDGE)
  return (
    <PageOverlayPortal>
      <div
        className="pop menu mention-menu"
        role="listbox"
        aria-label={t('aiImage.mentions')}
        style={{ left, top: isBelow ? place.bottom + 4 : place.top - height - 4, width: MENU_WIDTH }}
        // The field keeps the focus, and with it the caret.
        onMouseDown={(event) => event.preventDefault()}
      >
        {mentions.map((mention, index) => (
          <button
            key={mention.number}
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={index === highlighted}
            data-highlighted={index === highlighted || undefined}
            onMouseMove={() => index !== highlighted && onHighlight(index)}
            onClick={() => onTake(mention)}
          >
            <img src={mention.previewUrl || undefined} alt="" />
            {pictureName(mention.number)}
            <span className="cut">{fromChinese(mention.name)}</span>
          </button>
        ))}
      </div>
    </PageOverlayPortal>
  )
}
