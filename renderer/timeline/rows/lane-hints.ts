// What stands on a lane besides its clips.
import type { MixTrack } from '../../../common/records/mix-project'
import type { Translate } from '../../i18n/locale'
import { isCompositeHeader, isFreeTextTrack, isStickerTrack } from '../../model/document/track-rules'
import { type LaneAddition, newTextOn } from '../editing/add-text'
import { addSlot } from '../editing/selected-clips'
import { localizedTrackHelper } from '../labels'

/** An empty lane says what belongs there; the edit track also how to change what it holds. */
export function laneHintOf(track: MixTrack, t: Translate): string | undefined {
  if (track.kind === 'edit') {
    return track.clips.length > 0 ? t('trackLane.editTrackOccupied') : localizedTrackHelper(track, t)
  }
  // The composite group's header has a hint of its own.
  if (track.clips.length > 0 || isCompositeHeader(track)) return undefined
  if (isFreeTextTrack(track)) return t('trackLane.textEmpty')
  if (isStickerTrack(track)) return t('trackLane.stickerEmpty')
  return localizedTrackHelper(track, t)
}

const ADD_SLOT: LaneAddition = { label: 'trackLane.addShotAria', tip: 'trackLane.addShotTip', add: addSlot }

export const laneButtonOf = (track: MixTrack): LaneAddition | undefined =>
  track.kind === 'storyboard' ? ADD_SLOT : newTextOn(track)
