import type { MixProject, StickerStyle, VideoTransform } from '../../../../common/records/mix-project'
import { normalizeCompositeVideoTransform, normalizeVideoTransform } from '../../../../common/video-look'
import { findClip } from '../../../model/document/lookup'
import { isCompositeVideoTrack } from '../../../model/document/track-rules'
import type { SelectedVideoFrame } from '../../../playback/preview-material'
import type { EditorSession } from './editor-session'
import { type SelectionState, selectedClips } from './selection'

/** For requests that name one clip, and all of them when there are several. */
export function targetsOf(clipIds: readonly string[]): { clipId: string; clipIds?: readonly string[] } | undefined {
  const [clipId] = clipIds
  if (!clipId) return undefined
  return clipIds.length > 1 ? { clipId, clipIds } : { clipId }
}

/** The frame that the preview draws around the one selected video. */
export function selectedVideoFrame(
  project: MixProject | undefined,
  { inspector, clip, clips }: SelectionState,
): SelectedVideoFrame | undefined {
  if (inspector !== 'video' || !clip || clips.length > 0) return undefined
  const place = project && findClip(project, clip.id)
  const isComposite = !!place && isCompositeVideoTrack(place.track)
  const normalize = isComposite ? normalizeCompositeVideoTransform : normalizeVideoTransform
  return { clipId: clip.id, transform: normalize((place?.clip ?? clip).videoTransform) }
}

/** What the user changes on the preview itself. */
export function previewEdits(session: EditorSession) {
  const { orders, playback, selection } = session
  const placeOf = (clipId: string) => session.project && findClip(session.project, clipId)
  const selectText = (clipId: string) => {
    if (placeOf(clipId)) orders.send('textClipSelectRequest', { clipId })
  }
  return {
    onEditGestureStart: orders.beginGesture,
    onEditGestureEnd: orders.endGesture,
    onSelectTimelineTextClip: selectText,
    onSelectTimelineStickerClip: selectText,
    onTimelineTextPositionChange: (clipId: string, positionX: number, positionY: number) =>
      orders.send('textClipStyleRequest', {
        clipId,
        patch: { positionX, positionY },
        applyToAll: selection.state.appliesToAll,
      }),
    onTimelineTextBoxChange: (
      clipId: string,
      boxScaleX: number,
      boxScaleY: number,
      _fontSize?: number,
      scale?: number,
    ) => {
      const patch = { boxScaleX, boxScaleY, boxAuto: false, ...(scale !== undefined && { scale }) }
      orders.send('textClipStyleRequest', { clipId, patch, applyToAll: selection.state.appliesToAll })
    },
    onTimelineTextRotationChange: (clipId: string, rotation: number) =>
      orders.send('textClipStyleRequest', {
        clipId,
        patch: { rotation },
        applyToAll: selection.state.appliesToAll,
      }),
    onTimelineStickerStyleChange: (clipId: string, patch: Partial<StickerStyle>) =>
      orders.send('stickerStyleRequest', { clipId, patch }),
    onVideoFrameChange(patch: Partial<VideoTransform>) {
      const targets = targetsOf(selectedClips(selection.state).map(({ id }) => id))
      if (!targets) return
      playback.pauseAtPlayhead()
      orders.send('videoTransformRequest', { ...targets, patch })
    },
    onActivateVideoClip(clipId: string) {
      const place = placeOf(clipId)
      if (!place) return
      selection.callbacks.onSelectVideoClip(place.clip, place.track)
      orders.send('videoClipSelectRequest', { clipId })
    },
  }
}
