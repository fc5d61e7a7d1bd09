import { Copy, Plus } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { newTextOn } from '../../editing/add-text'
import { ActionEntry, Entry, PasteEntry, type SectionProps } from './menu-entry'

export function LaneEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const { tick, trackId } = menu.place
  const track = editor.project.tracks.find(({ id }) => id === trackId)
  if (!track) return null
  const text = newTextOn(track)
  return (
    <>
      <PasteEntry {...{ editor, menu }} label="clipCtx.pasteHintShort" />
      {text && (
        <Entry
          icon={Plus}
          label={t(text.label)}
          refusal={track.locked ? 'timeline.refusal.locked' : undefined}
          onSelect={() => text.add(editor, track, tick)}
        />
      )}
      {track.kind === 'storyboard' && (
        <ActionEntry editor={editor} id="add-storyboard" icon={Plus} label={t('trackLane.addShot')} />
      )}
      <ActionEntry editor={editor} id="select-all" icon={Copy} label={t('mixShortcut.selectAll')} />
    </>
  )
}
