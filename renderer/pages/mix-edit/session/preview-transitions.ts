import type { MixProject } from '../../../../common/records/mix-project'
import { compareClips, slotsOf } from '../../../model/document/lookup'
import { ticksToSeconds } from '../../../model/document/time'
import { transitionDurations } from '../../../model/variants/sequence'
import type { PreviewTransition } from '../../../playback/preview-material'

const NONE: readonly PreviewTransition[] = []

/** The cuts between slots that are more than a cut, as long as the films will have them. */
export function previewTransitions(project: MixProject | undefined): readonly PreviewTransition[] {
  if (!project) return NONE
  const slots = [...slotsOf(project)].sort(compareClips)
  const durations = transitionDurations(
    slots.map((slot) => ticksToSeconds(slot.timelineDuration)),
    slots.map((slot) => slot.transition),
  )
  return slots.flatMap(({ timelineStart, transition }, index) => {
    const durationSeconds = durations[index] ?? 0
    if (!transition?.type || durationSeconds <= 0) return []
    return [{ startSeconds: ticksToSeconds(timelineStart), durationSeconds, type: transition.type }]
  })
}
