// What stands on a lane besides its clips.
import type { MixTrack } from '../../../common/records/mix-project'
import type { Translate } from '../../i18n/locale'
import type { I18nKey } from '../../i18n/translate'
import {
  isCompositeHeader,
  isCompositeTextTrack,
  isFreeTextTrack,
  isStickerTrack,
  isSubtitleLane,
} from '../../model/document/track-rules'
import { addCompositeTextAt, addSubtitleAt, addTextAt } from '../editing/add-text'
import { addSlot } from '../editing/selected-clips'
import { localizedTrackHelper } from '../labels'
import type { Editor } from '../state/editor'

/** An empty lane says what belongs there; the edit track also how to change what it holds. */
export function laneHintOf(track: MixTrack, t: Translate): string | undefined {
  if (track.kind === 'edit') {
    return track.clips.length > 0 ? t('trackLane.editTrackOccupied') : localizedTrackHelper(track, t)
  }
  if (track.clips.length > 0) return undefined
  if (isCompositeHeader(track)) return t('trackLane.compositeHint')
  if (isFreeTextTrack(track)) return t('trackLane.textEmpty')
  if (isStickerTrack(track)) return t('trackLane.stickerEmpty')
  return localizedTrackHelper(track, t)
}

export interface LaneButton {
  label: I18nKey
  tip: I18nKey
  run: (editor: Editor, track: MixTrack) => void
}

const ADD_SLOT: LaneButton = {
  label: 'trackLane.addShotAria',
  tip: 'trackLane.addShotTip',
  run: (editor) => addSlot(editor),
}
const ADD_SUBTITLE: LaneButton = {
  label: 'trackLane.addSubtitle',
  tip: 'trackLane.addSubtitle',
  run: (editor, track) => addSubtitleAt(editor, track.id, editor.playhead.tick),
}
const ADD_TEXT: LaneButton = {
  label: 'trackLane.addText',
  tip: 'trackLane.addTextTip',
  run: (editor, track) => addTextAt(editor, track.id, editor.playhead.tick),
}

const ADD_COMPOSITE_TEXT: LaneButton = {
  label: 'trackLane.addText',
  tip: 'trackLane.addText',
  run: (editor, track) => addCompositeTextAt(editor, track.id),
}

export function laneButtonOf(track: MixTrack): LaneButton | undefined {
  if (track.kind === 'storyboard') return ADD_SLOT
  if (isSubtitleLane(track)) return ADD_SUBTITLE
  if (isCompositeTextTrack(track)) return ADD_COMPOSITE_TEXT
  return isFreeTextTrack(track) ? ADD_TEXT : undefined
}
