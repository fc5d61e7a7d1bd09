import type { ClipTransition, MixProject, StickerStyle } from '../../../common/records/mix-project'
import { normalizeTransition } from '../../../common/transitions'
import { defaultStickerStyle } from '../document/clip-defaults'
import { edit, findUnlockedClip } from '../document/edit'

/** Sets how a slot follows the one before, or with nothing removes its transition. */
export const setStoryboardTransition = (
  project: MixProject,
  slotId: string,
  transition: ClipTransition | undefined | null,
): MixProject =>
  edit(project, (draft) => {
    const place = findUnlockedClip(draft, slotId)
    if (place?.track.kind !== 'storyboard') return false
    const { clip: slot } = place
    const wanted = normalizeTransition(transition)
    const present = normalizeTransition(slot.transition)
    if (wanted?.type === present?.type && wanted?.durationSeconds === present?.durationSeconds) return false
    if (wanted) slot.transition = wanted
    else delete slot.transition
    return true
  })

export const setStickerStyle = (project: MixProject, clipId: string, style: Partial<StickerStyle>): MixProject =>
  edit(project, (draft) => {
    const place = findUnlockedClip(draft, clipId)
    if (place?.clip.kind !== 'sticker' || place.track.kind !== 'sticker') return false
    place.clip.stickerStyle = { ...defaultStickerStyle(), ...place.clip.stickerStyle, ...style }
    return true
  })
