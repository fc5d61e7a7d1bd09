import type { MixProject } from '../../../common/records/mix-project'
import { updateVoiceSettings } from '../../model/commands/voice-settings'
import { clampClipSpeed } from '../../model/document/clip-values'
import { type ClipPlace, clipEnd, speedOf, storyboardSlotById } from '../../model/document/lookup'
import { voiceSourceOf } from '../../model/document/queries'
import type { Editor } from '../state/editor'

/** The speed at which a voice ends with its slot; nothing when it does so already. */
function fittingSpeed(project: MixProject, place: ClipPlace): number | undefined {
  const { clip } = voiceSourceOf(project, place) ?? place
  const slot = storyboardSlotById(project, clip.storyboardClipId)
  const room = slot ? clipEnd(slot) - clip.timelineStart : 0
  const spoken = clip.sourceTotalDuration - clip.sourceStart
  if (room <= 0 || spoken <= 0) return undefined
  // Rounded up, or the last sound would be cut off.
  const speed = clampClipSpeed(Math.ceil((spoken / room) * 100) / 100)
  return speed === speedOf(clip) ? undefined : speed
}

export function fitVoices(editor: Editor, places: readonly ClipPlace[]): void {
  const { project } = editor
  const speeds = places.flatMap((place) => {
    const speed = place.clip.kind === 'voice' ? fittingSpeed(project, place) : undefined
    return speed ? [{ id: place.clip.id, speed }] : []
  })
  const isChanged = editor.edit((before) =>
    speeds.reduce((fitted, { id, speed }) => updateVoiceSettings(fitted, id, { speed }), before),
  )
  if (isChanged) editor.say('timeline.toast.voiceFitted', { count: speeds.length })
  else editor.say('timeline.toast.voiceFitNoop')
}
