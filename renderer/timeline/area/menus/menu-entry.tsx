import { ClipboardPaste, Eye, EyeOff, type LucideIcon } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import type { ClipPlace } from '../../../model/document/lookup'
import { MenuItem } from '../../../ui/kit/menu'
import { perform, type TimelineActionId, timelineAction } from '../../actions'
import { EMPTY_CLIPBOARD, type PastePlace, pasteClips, pasteKindOf } from '../../editing/clipboard'
import type { CopyKind } from '../../state/copied-clips'
import type { Editor } from '../../state/editor'

export interface ContextMenuAt {
  x: number
  y: number
  place: PastePlace & { trackId: string }
  /** The selected clips; none on an empty place. */
  clips: readonly ClipPlace[]
}

interface EntryProps {
  icon: LucideIcon
  label: string
  onSelect: () => void
  /** Stays in its place, dimmed, and says why. */
  refusal?: I18nKey
  shortcut?: string
  /** At the end of the row, such as a number of clips. */
  note?: string | number
  danger?: boolean
  title?: string
}

export function Entry({ icon: Icon, label, refusal, note, shortcut, ...rest }: EntryProps) {
  const { t } = useI18n()
  const end = refusal ? t(refusal) : note
  return (
    <MenuItem {...rest} icon={<Icon className="i" />} disabled={!!refusal} shortcut={refusal ? undefined : shortcut}>
      {label}
      {end !== undefined && <span className="end timeline-menu__note">{end}</span>}
    </MenuItem>
  )
}

export interface SectionProps {
  editor: Editor
  menu: ContextMenuAt
}

export function ActionEntry({
  editor,
  id,
  label,
  icon,
  note,
  danger,
}: { editor: Editor; id: TimelineActionId } & Omit<EntryProps, 'onSelect'>) {
  const action = timelineAction(id)
  const shortcut = note === undefined ? action.keys : undefined
  return (
    <Entry
      {...{ icon, label, note, danger, shortcut }}
      refusal={action.refusal?.(editor)}
      onSelect={() => perform(editor, action)}
    />
  )
}

const PASTE_HINTS: Record<CopyKind, I18nKey> = {
  video: 'clipCtx.pasteHint',
  music: 'clipCtx.pasteHintAudio',
  voice: 'clipCtx.pasteHintVoice',
  text: 'clipCtx.pasteHintShort',
  sticker: 'clipCtx.pasteHintSticker',
}

export function PasteEntry({ editor, menu, label }: SectionProps & { label: I18nKey }) {
  const { t } = useI18n()
  const track = editor.project.tracks.find(({ id }) => id === menu.place.trackId)
  const kind = track && pasteKindOf(track)
  if (!kind) return null
  const refusal = editor.clipboard?.byKind[kind] ? undefined : EMPTY_CLIPBOARD[kind]
  const paste = () => pasteClips(editor, menu.place, kind)
  return (
    <Entry
      title={t(PASTE_HINTS[kind])}
      icon={ClipboardPaste}
      label={t(label)}
      shortcut={timelineAction('paste').keys}
      refusal={refusal}
      onSelect={paste}
    />
  )
}

export function DisableEntry({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const isOn = menu.clips.some(({ clip }) => !clip.disabled)
  return (
    <ActionEntry
      editor={editor}
      id="toggle-disabled"
      icon={isOn ? EyeOff : Eye}
      label={t(isOn ? 'clipCtx.disable' : 'clipCtx.enable')}
    />
  )
}
