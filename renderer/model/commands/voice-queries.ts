// What the pages ask before they let speech be synthesised.
import type { MixProject } from '../../../common/records/mix-project'
import { DEFAULT_DUB_SPEED, ttsMetaOf } from '../document/clip-values'
import { findClip } from '../document/lookup'
import { isVoiceLane } from '../document/track-rules'

/** The speed of most voice clips; of equally frequent ones the first. */
export function dominantVoiceSpeed(project?: MixProject | null): number {
  const counts = new Map<number, number>()
  for (const track of project?.tracks ?? []) {
    for (const clip of track.kind === 'voice' ? track.clips : []) {
      if (clip.kind !== 'voice') continue
      const speed = Math.round((clip.speed && clip.speed > 0 ? clip.speed : DEFAULT_DUB_SPEED) * 100) / 100
      counts.set(speed, (counts.get(speed) ?? 0) + 1)
    }
  }
  const most = Math.max(0, ...counts.values())
  return [...counts].find(([, count]) => count === most)?.[0] ?? DEFAULT_DUB_SPEED
}

export type VoiceIdentity = { voiceName?: string } & (
  | { userVoiceId: number }
  | { ossKey: string }
  | { voiceId: number }
)

/** The voice that spoke the slot of a clip in its voice group. */
export function voiceIdentityOf(project: MixProject, clipId: string): VoiceIdentity | undefined {
  const place = findClip(project, clipId)
  const slotId = place?.clip.storyboardClipId
  const groupId = place?.track.voiceGroupId
  if (!slotId || !groupId) return undefined
  const lane = project.tracks.find((track) => isVoiceLane(track) && track.voiceGroupId === groupId)
  const voice = lane?.clips.find((clip) => clip.kind === 'voice' && clip.storyboardClipId === slotId)
  const { userVoiceId = 0, ossKey, voiceId, voiceName } = ttsMetaOf(voice?.mediaMeta) ?? {}
  if (userVoiceId > 0) return { userVoiceId, voiceName }
  if (ossKey) return { ossKey, voiceName }
  return typeof voiceId === 'number' && voiceId > 0 ? { voiceId, voiceName } : undefined
}
