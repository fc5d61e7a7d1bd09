import { ArrowRightLeft, AudioLines, Copy, Film, Gauge, Scissors, Trash2 } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { type ClipPlace, isClipLocked, slotsOf } from '../../../model/document/lookup'
import { isOrdinaryVideoTrack, isSubtitleLane } from '../../../model/document/track-rules'
import { MenuItem, MenuSeparator, SubMenu } from '../../../ui/kit/menu'
import { copyRefusal, cutClips } from '../../editing/clipboard'
import { fitVoices } from '../../editing/fit-voice'
import { moveToSlot } from '../../editing/move-to-slot'
import { localizedClipLabel } from '../../labels'
import type { Editor } from '../../state/editor'
import { ActionEntry, DisableEntry, Entry, PasteEntry, type SectionProps } from './menu-entry'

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
          <MenuItem
            key={slot.id}
            selected={isOwn}
            title={t('clipCtx.moveToTarget', { name: localizedClipLabel(slot, t) })}
            icon={<Film className="i" />}
            onSelect={() => move(slot.id)}
          >
            {localizedClipLabel(slot, t)}
            {isOwn && <span className="end timeline-menu__note">{t('clipCtx.moveCurrent')}</span>}
          </MenuItem>
        )
      })}
    </SubMenu>
  )
}

export function ClipEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const cutRefusal = copyRefusal(menu.clips)
  return (
    <>
      <ActionEntry editor={editor} id="copy" icon={Copy} label={t('clipCtx.copy')} />
      <Entry
        icon={Scissors}
        title={t('clipCtx.cutHint')}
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

export function SeveralEntries({ editor, menu }: SectionProps) {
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
