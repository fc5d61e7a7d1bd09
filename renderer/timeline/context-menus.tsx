import {
  ArrowRightLeft,
  AudioLines,
  ClipboardPaste,
  Copy,
  Eye,
  EyeOff,
  Film,
  FolderInput,
  Gauge,
  type LucideIcon,
  Plus,
  Scissors,
  Trash2,
} from 'lucide-react'
import { useI18n } from '../i18n/locale'
import type { I18nKey } from '../i18n/translate'
import { clearStoryboardContent, type SlotContent, storyboardContentClipIds } from '../model/commands/delete'
import { type ClipPlace, isClipLocked, slotsOf } from '../model/document/lookup'
import {
  isCompositeTextTrack,
  isFreeTextTrack,
  isOrdinaryVideoTrack,
  isSubtitleLane,
} from '../model/document/track-rules'
import { MenuItem, MenuSeparator, PointMenu, SubMenu } from '../ui/kit/menu'
import { perform, selectedPlaces, type TimelineActionId, timelineAction } from './actions'
import { addCompositeTextAt, addSubtitleAt, addTextAt } from './add-text'
import { hitUnder, type Lanes } from './clip-pointer'
import { copyRefusal, cutClips, EMPTY_CLIPBOARD, type PastePlace, pasteClips, pasteKindOf } from './clipboard'
import type { Editor } from './editor'
import { fitVoices } from './fit-voice'
import { localizedClipLabel } from './labels'
import { rowAt } from './layout'
import { moveToSlot } from './move-to-slot'
import './context-menus.css'

export interface ContextMenuAt {
  x: number
  y: number
  place: PastePlace & { trackId: string }
  /** The selected clips; none on an empty place. */
  clips: readonly ClipPlace[]
}

/** A right click selects what it meets, unless that is one of several selected clips. */
export function contextMenuAt(
  editor: Editor,
  lanes: Lanes,
  event: { clientX: number; clientY: number },
): ContextMenuAt | undefined {
  const { clientX: x, clientY: y } = event
  const { tick, top } = editor.viewport.placeOf(x, y)
  const row = rowAt(lanes.rows, top)
  if (!row || row.folded) return undefined
  const hit = hitUnder(editor, lanes, event)
  if (hit && !editor.state.selection.has(hit.clip.id)) editor.select([hit.clip.id])
  const place = { tick: Math.max(0, tick), trackId: row.track.id }
  return { x, y, place, clips: hit ? selectedPlaces(editor) : [] }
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
}

function Entry({ icon: Icon, label, refusal, note, shortcut, ...rest }: EntryProps) {
  const { t } = useI18n()
  const end = refusal ? t(refusal) : note
  return (
    <MenuItem {...rest} icon={<Icon className="i" />} disabled={!!refusal} shortcut={refusal ? undefined : shortcut}>
      {label}
      {end !== undefined && <span className="end timeline-menu__note">{end}</span>}
    </MenuItem>
  )
}

interface SectionProps {
  editor: Editor
  menu: ContextMenuAt
}

function ActionEntry({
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

function PasteEntry({ editor, menu, label }: SectionProps & { label: I18nKey }) {
  const { t } = useI18n()
  const track = editor.project.tracks.find(({ id }) => id === menu.place.trackId)
  const kind = track && pasteKindOf(track)
  if (!kind) return null
  const refusal = editor.clipboard?.byKind[kind] ? undefined : EMPTY_CLIPBOARD[kind]
  const paste = () => pasteClips(editor, menu.place, kind)
  return <Entry icon={ClipboardPaste} label={t(label)} shortcut="Ctrl V" refusal={refusal} onSelect={paste} />
}

function DisableEntry({ editor, menu }: SectionProps) {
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

/** The text that is to be spoken: of a voice clip the subtitle above it. */
function spokenText({ project }: Editor, { clip, track }: ClipPlace): ClipPlace | undefined {
  if (clip.kind === 'text') return { clip, track }
  const lane = project.tracks.find((other) => isSubtitleLane(other) && other.voiceGroupId === track.voiceGroupId)
  const text = lane?.clips.find((other) => other.storyboardClipId === clip.storyboardClipId)
  return lane && text && { clip: text, track: lane }
}

function VoiceEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const [place] = menu.clips
  if (!place?.clip.storyboardClipId || (place.clip.kind !== 'voice' && place.clip.kind !== 'text')) return null
  const text = spokenText(editor, place)
  return (
    <>
      {text && (
        <Entry
          icon={AudioLines}
          label={t('clipCtx.read')}
          onSelect={() => editor.surroundings.page.onRequestReadPanel?.(text.clip, text.track)}
        />
      )}
      <FitEntry editor={editor} menu={menu} />
    </>
  )
}

function FitEntry({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const voices = menu.clips.filter(({ clip }) => clip.kind === 'voice')
  if (voices.length === 0) return null
  const refusal = voices.every((place) => isClipLocked(editor.project, place)) ? 'timeline.refusal.locked' : undefined
  return (
    <Entry
      icon={Gauge}
      label={t('clipCtx.fitVoiceDuration')}
      refusal={refusal}
      onSelect={() => fitVoices(editor, voices)}
    />
  )
}

function MoveToEntry({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const [place] = menu.clips
  if (!place || !isOrdinaryVideoTrack(place.track)) return null
  const slots = slotsOf(editor.project)
  const move = (slotId: string) => {
    const isOwn = slotId === place.clip.storyboardClipId
    if (!isOwn && !editor.edit((project) => moveToSlot(project, place, slotId)))
      editor.say('timeline.toast.storyboardFull')
  }
  if (slots.length < 2 || place.track.locked) {
    const refusal = place.track.locked ? 'timeline.refusal.locked' : 'clipCtx.noStoryboard'
    return <Entry icon={ArrowRightLeft} label={t('clipCtx.moveTo')} refusal={refusal} onSelect={() => {}} />
  }
  return (
    <SubMenu
      label={t('clipCtx.moveTo')}
      icon={<ArrowRightLeft className="i" />}
      className="timeline-menu__slots scroll"
    >
      {slots.map((slot) => {
        const isOwn = slot.id === place.clip.storyboardClipId
        return (
          <MenuItem key={slot.id} selected={isOwn} icon={<Film className="i" />} onSelect={() => move(slot.id)}>
            {localizedClipLabel(slot, t)}
            {isOwn && <span className="end timeline-menu__note">{t('clipCtx.moveCurrent')}</span>}
          </MenuItem>
        )
      })}
    </SubMenu>
  )
}

function ClipEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const cutRefusal = copyRefusal(menu.clips)
  return (
    <>
      <ActionEntry editor={editor} id="copy" icon={Copy} label={t('clipCtx.copy')} />
      <Entry
        icon={Scissors}
        label={t('clipCtx.cut')}
        refusal={cutRefusal}
        onSelect={() => cutClips(editor, menu.clips)}
      />
      <PasteEntry {...{ editor, menu }} label="clipCtx.paste" />
      <MenuSeparator />
      <VoiceEntries {...{ editor, menu }} />
      <DisableEntry {...{ editor, menu }} />
      <MoveToEntry {...{ editor, menu }} />
      <MenuSeparator />
      <ActionEntry editor={editor} id="delete" icon={Trash2} label={t('clipCtx.delete')} danger />
    </>
  )
}

function SeveralEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  return (
    <>
      <ActionEntry editor={editor} id="copy" icon={Copy} label={t('clipCtx.batchCopy')} note={menu.clips.length} />
      <DisableEntry {...{ editor, menu }} />
      <FitEntry {...{ editor, menu }} />
      <MenuSeparator />
      <ActionEntry editor={editor} id="delete" icon={Trash2} label={t('clipCtx.batchDelete')} danger />
    </>
  )
}

function ClearEntry({ editor, slotId, content }: { editor: Editor; slotId: string; content: SlotContent }) {
  const { t } = useI18n()
  const count = storyboardContentClipIds(editor.project, slotId, content).length
  const isMaterial = content === 'material'
  const clear = () => {
    const isCleared = editor.edit((project) => clearStoryboardContent(project, slotId, content))
    const done = isMaterial ? 'timeline.toast.storyboardMaterialsCleared' : 'timeline.toast.storyboardVoiceCleared'
    editor.say(isCleared ? done : 'timeline.refusal.locked')
  }
  const refusal = isMaterial ? 'storyboardCtx.noMaterial' : 'storyboardCtx.noVoice'
  return (
    <Entry
      icon={isMaterial ? Film : AudioLines}
      label={t(isMaterial ? 'storyboardCtx.clearMaterial' : 'storyboardCtx.clearVoice')}
      note={count}
      refusal={count > 0 ? undefined : refusal}
      onSelect={clear}
    />
  )
}

function SlotEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const slot = menu.clips[0]
  if (!slot) return null
  const refusal = slot.track.locked ? 'timeline.refusal.locked' : undefined
  return (
    <>
      <Entry
        icon={FolderInput}
        label={t('timeline.clip.importAll')}
        refusal={refusal}
        onSelect={() => editor.show({ importSlotId: slot.clip.id })}
      />
      <MenuSeparator />
      <ClearEntry editor={editor} slotId={slot.clip.id} content="material" />
      <ClearEntry editor={editor} slotId={slot.clip.id} content="voice" />
      <MenuSeparator />
      <ActionEntry editor={editor} id="delete" icon={Trash2} label={t('clipCtx.delete')} danger />
    </>
  )
}

function LaneEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const { tick, trackId } = menu.place
  const track = editor.project.tracks.find(({ id }) => id === trackId)
  if (!track) return null
  const refusal = track.locked ? 'timeline.refusal.locked' : undefined
  const add = (label: I18nKey, run: () => void) => (
    <Entry icon={Plus} label={t(label)} refusal={refusal} onSelect={run} />
  )
  return (
    <>
      <PasteEntry {...{ editor, menu }} label="clipCtx.pasteHintShort" />
      {isFreeTextTrack(track) && add('trackLane.addText', () => addTextAt(editor, trackId, tick))}
      {isCompositeTextTrack(track) && add('trackLane.addText', () => addCompositeTextAt(editor, trackId, tick))}
      {isSubtitleLane(track) && add('trackLane.addSubtitle', () => addSubtitleAt(editor, trackId, tick))}
      {track.kind === 'storyboard' && (
        <ActionEntry editor={editor} id="add-storyboard" icon={Plus} label={t('trackLane.addShot')} />
      )}
      <ActionEntry editor={editor} id="select-all" icon={Copy} label={t('mixShortcut.selectAll')} />
    </>
  )
}

function entriesFor({ clips }: ContextMenuAt) {
  if (clips.length === 0) return LaneEntries
  if (clips.length > 1) return SeveralEntries
  return clips[0]?.track.kind === 'storyboard' ? SlotEntries : ClipEntries
}

interface ContextMenusProps {
  editor: Editor
  menu: ContextMenuAt | undefined
  onClose: () => void
}

export function ContextMenus({ editor, menu, onClose }: ContextMenusProps) {
  if (!menu) return null
  const Entries = entriesFor(menu)
  return (
    <PointMenu at={menu} onClose={onClose} className="timeline-menu">
      <Entries editor={editor} menu={menu} />
    </PointMenu>
  )
}
