import { Copy, Plus } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { isCompositeTextTrack, isFreeTextTrack, isSubtitleLane } from '../../../model/document/track-rules'
import { addCompositeTextAt, addSubtitleAt, addTextAt } from '../../editing/add-text'
import { ActionEntry, Entry, PasteEntry, type SectionProps } from './menu-entry'

export function LaneEntries({ editor, menu }: SectionProps) {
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
