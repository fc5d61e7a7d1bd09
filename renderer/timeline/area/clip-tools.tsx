import { Plus, Scissors, Volume2, VolumeX } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { toggleVideoClipAudio } from '../../model/commands/enable'
import { type ClipPlace, isClipLocked } from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { isOrdinaryVideoTrack } from '../../model/document/track-rules'
import { openOnEditTrack } from '../editing/show-on-edit-track'
import { type RowPlace, type SlotEnds, shownEnd } from '../gestures/layout'
import { localizedClipLabel } from '../labels'
import { type Editor, useEditorView } from '../state/editor'
import './clip-tools.css'

const BUTTON_PX = 22
/** Shorter clips keep their names and their middle to take hold of. */
const MIN_CLIP_PX = 110

interface ClipToolsProps {
  editor: Editor
  rows: readonly RowPlace[]
  slotEnds: SlotEnds
  pixelsPerSecond: number
}

interface Tool {
  icon: typeof Plus
  label: string
  run: () => void
}

function useTools(editor: Editor, place: ClipPlace | undefined): Tool[] {
  const { t } = useI18n()
  if (!place || isClipLocked(editor.project, place)) return []
  const { clip, track } = place
  if (track.kind === 'storyboard') {
    const label = t('timeline.clip.importToStoryboard', { name: localizedClipLabel(clip, t) })
    return [{ icon: Plus, label, run: () => editor.show({ importSlotId: clip.id }) }]
  }
  if (!clip.storyboardClipId || track.kind === 'edit') return []
  const isVideo = isOrdinaryVideoTrack(track)
  const show: Tool = {
    icon: Scissors,
    label: t(isVideo ? 'trackLane.addShotVideoToEdit' : 'trackLane.addVoiceToEdit'),
    run: () => openOnEditTrack(editor, place),
  }
  if (!isVideo) return [show]
  const sound: Tool = {
    icon: clip.audioMuted ? VolumeX : Volume2,
    label: t(clip.audioMuted ? 'trackLane.enableShotAudio' : 'trackLane.disableShotAudio'),
    run: () => editor.edit((project) => toggleVideoClipAudio(project, clip.id)),
  }
  return [sound, show]
}

/** What is often done with a clip stands at its end while the pointer is over it. */
export function ClipTools({ editor, rows, slotEnds, pixelsPerSecond }: ClipToolsProps) {
  const hoveredId = useEditorView(editor, (view) => (view.gesture.phase === 'dragging' ? undefined : view.hoveredId))
  const row = hoveredId ? rows.find(({ track }) => track.clips.some((clip) => clip.id === hoveredId)) : undefined
  const clip = row?.track.clips.find((candidate) => candidate.id === hoveredId)
  const tools = useTools(editor, row && clip && { clip, track: row.track })
  if (!row || !clip || tools.length === 0) return null
  const end = ticksToPixels(shownEnd(row.track, clip, slotEnds), pixelsPerSecond)
  if (end - ticksToPixels(clip.timelineStart, pixelsPerSecond) < MIN_CLIP_PX) return null
  return (
    <div
      className="timeline-tools"
      style={{ left: end - 10 - tools.length * BUTTON_PX, top: row.top, height: row.height - 1 }}
    >
      {tools.map(({ icon: Icon, label, run }) => (
        <button
          key={label}
          type="button"
          aria-label={label}
          data-instant-tip={label}
          data-instant-tip-side="top"
          onClick={run}
        >
          <Icon className="i i-14" />
        </button>
      ))}
    </div>
  )
}
