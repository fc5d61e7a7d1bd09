// Everything a variant chooses from.
import type { MixClip, MixProject, MixSettings, StoryboardSlot } from '../../../common/records/mix-project'
import { DEFAULT_BGM_VOLUME, type VariantBgmClip } from '../../../common/records/variant'
import { compareClips, speedOf } from '../document/lookup'
import { ticksToSeconds } from '../document/time'
import { isStickerTrack } from '../document/track-rules'
import { textGroupsOf } from '../tracks/text-groups'
import { type UsableSlot, usableSlotsOf } from './candidates'
import { productOf } from './combination'
import { type ShownText, shownTextsOf } from './shown-texts'
import {
  collectVoiceSources,
  EMPTY_VOICE_OPTION,
  primaryVoiceGroups,
  type VoiceSlotSource,
  type VoiceSources,
  voiceGroupOrderOf,
} from './voice-options'

export interface CombinationSpace {
  storyboards: readonly StoryboardSlot[]
  slots: readonly UsableSlot[]
  voiceSources: VoiceSources
  /** For every slot of the storyboard, also those without video. */
  voiceOptions: readonly (readonly VoiceSlotSource[])[]
  voiceGroupOrder: readonly string[]
  /** Texts that no voice speaks. */
  fixedTexts: readonly ShownText[]
  /** Variants take the groups of free texts by turns. */
  textGroupIds: readonly string[]
  stickerClips: readonly MixClip[]
  /** A track with all its music is one. */
  bgmCandidates: readonly (readonly VariantBgmClip[])[]
  radices: { video: number[]; voice: number[]; bgm: number }
  totalCombinations: bigint
}

/** Shown whatever voice is chosen. Without a storyboard, the subtitles of one voice count as such. */
function fixedTextsOf(
  project: MixProject,
  texts: readonly ShownText[],
  storyboards: readonly StoryboardSlot[],
): ShownText[] {
  const slotIds = new Set(storyboards.map((slot) => slot.id))
  const primary = slotIds.size === 0 ? primaryVoiceGroups(project) : undefined
  return texts.filter(({ clip, voiceGroupId }) => {
    const slotId = clip.storyboardClipId
    if (!voiceGroupId || !slotId) return true
    return primary ? primary.get(slotId) === voiceGroupId : !slotIds.has(slotId)
  })
}

const stickerClipsOf = (project: MixProject): MixClip[] =>
  project.tracks
    .filter((track) => isStickerTrack(track) && track.visible)
    .flatMap((track) => track.clips)
    .filter((clip) => clip.kind === 'sticker' && (clip.mediaUrl || clip.thumbnailUrl))
    .sort(compareClips)

function bgmCandidatesOf(project: MixProject): VariantBgmClip[][] {
  const found = new Map<string, VariantBgmClip[]>()
  for (const track of project.tracks) {
    if (track.kind !== 'bgm' || !track.visible) continue
    const clips = track.clips.filter((clip) => clip.kind === 'audio' && clip.mediaUrl).sort(compareClips)
    const key = JSON.stringify(clips.map(({ timelineStart, mediaUrl }) => [timelineStart, mediaUrl]))
    if (clips.length === 0 || found.has(key)) continue
    found.set(
      key,
      clips.map((clip) => ({
        materialId: clip.assetId,
        file: clip.mediaUrl ?? '',
        name: clip.name,
        timelineStart: ticksToSeconds(clip.timelineStart),
        timelineDuration: ticksToSeconds(clip.timelineDuration),
        sourceStart: ticksToSeconds(clip.sourceStart),
        sourceDuration: ticksToSeconds(clip.sourceDuration),
        muted: track.muted || !!clip.audioMuted,
        volume: clip.volume ?? DEFAULT_BGM_VOLUME,
        speed: speedOf(clip),
      })),
    )
  }
  return [...found.values()]
}

/** Nothing when no slot has a video. Disabled clips must be gone already. */
export function buildCombinationSpace(
  project: MixProject,
  voiceRule: MixSettings['voiceRule'],
): CombinationSpace | undefined {
  const storyboards = project.tracks
    .filter((track) => track.kind === 'storyboard')
    .flatMap((track) => track.clips)
    .sort(compareClips)
  const slots = usableSlotsOf(project, storyboards)
  if (slots.length === 0) return undefined

  const texts = shownTextsOf(project)
  const fixedTexts = fixedTextsOf(project, texts, storyboards)
  const usedTextGroups = new Set(fixedTexts.map(({ textGroupId }) => textGroupId))
  const voiceSources = collectVoiceSources(project, texts, storyboards)
  const voiceOptions = storyboards.map((slot) => {
    const options = [...(voiceSources.get(slot.id)?.values() ?? [])]
    return options.length > 0 ? options : [EMPTY_VOICE_OPTION]
  })
  const voiceGroupOrder = voiceGroupOrderOf(project)
  const bgmCandidates = bgmCandidatesOf(project)
  const radices = {
    video: slots.map(({ groups }) => groups.length),
    voice:
      voiceRule === 'ordered' ? [Math.max(1, voiceGroupOrder.length)] : voiceOptions.map((options) => options.length),
    bgm: Math.max(1, bgmCandidates.length),
  }
  return {
    storyboards,
    slots,
    voiceSources,
    voiceOptions,
    voiceGroupOrder,
    fixedTexts,
    textGroupIds: textGroupsOf(project).flatMap(({ id }) => (usedTextGroups.has(id) ? id : [])),
    stickerClips: stickerClipsOf(project),
    bgmCandidates,
    radices,
    totalCombinations: productOf([...radices.video, ...radices.voice, radices.bgm]),
  }
}
