import type { CloudItem, CloudUploadType, MediaFilter } from '../../../common/records/cloud'
import { type I18nKey, translate } from '../../i18n/translate'
import { isAudioFile, isImageFile, isVideoFile } from '../material/cloud-item'

const MEBIBYTE = 1024 ** 2
/** Bigger files are made to fit on their way up. */
export const ASSET_UPLOAD_SIZE_LIMITS = { video: 100 * MEBIBYTE, image: 20 * MEBIBYTE, audio: 15 * MEBIBYTE }

export const SOURCE_VIDEO_MIN_SECONDS = 4
export const SOURCE_VIDEO_MAX_SECONDS = 60
export const sourceVideoRange = (): string =>
  translate('aiFilm.source.range', { min: SOURCE_VIDEO_MIN_SECONDS, max: SOURCE_VIDEO_MAX_SECONDS })

interface AssetMedia {
  uploadType: CloudUploadType
  mediaType: MediaFilter
  accepts: (item: CloudItem) => boolean
  labelKey: I18nKey
  extensions: string[]
}

const IMAGE: AssetMedia = {
  uploadType: 6,
  mediaType: 'image',
  accepts: isImageFile,
  labelKey: 'aiFilm.picker.image',
  extensions: ['jpg', 'jpeg', 'png', 'webp', 'gif', 'bmp'],
}
const AUDIO: AssetMedia = {
  uploadType: 4,
  mediaType: 'audio',
  accepts: isAudioFile,
  labelKey: 'aiFilm.picker.audio',
  extensions: [],
}
const VIDEO: AssetMedia = {
  uploadType: 1,
  mediaType: 'video',
  accepts: isVideoFile,
  labelKey: 'aiFilm.picker.video',
  extensions: ['mp4', 'mov', 'webm'],
}

const UPLOAD_HINT = 'aiFilm.picker.uploadHint' as const

export const ASSET_PICKER_KINDS = {
  product: {
    ...IMAGE,
    titleKey: 'aiFilm.picker.product.title',
    hintKey: 'aiFilm.picker.product.hint',
    uploadHintKey: UPLOAD_HINT,
  },
  person: {
    ...IMAGE,
    titleKey: 'aiFilm.picker.person.title',
    hintKey: 'aiFilm.picker.person.hint',
    uploadHintKey: UPLOAD_HINT,
  },
  background: {
    ...IMAGE,
    titleKey: 'aiFilm.picker.background.title',
    hintKey: 'aiFilm.picker.background.hint',
    uploadHintKey: UPLOAD_HINT,
  },
  voice: {
    ...AUDIO,
    titleKey: 'aiFilm.picker.voice.title',
    hintKey: 'aiFilm.picker.voice.hint',
    uploadHintKey: UPLOAD_HINT,
  },
  bgm: {
    ...AUDIO,
    titleKey: 'aiFilm.picker.bgm.title',
    hintKey: 'aiFilm.picker.bgm.hint',
    uploadHintKey: UPLOAD_HINT,
  },
  source: {
    ...VIDEO,
    titleKey: 'aiFilm.picker.source.title',
    hintKey: 'aiFilm.picker.source.hint',
    uploadHintKey: 'aiFilm.picker.source.uploadHint',
  },
} as const satisfies Record<string, AssetMedia & Record<'titleKey' | 'hintKey' | 'uploadHintKey', I18nKey>>

export type AssetPickerKind = keyof typeof ASSET_PICKER_KINDS

/** Sounds are taken out of a local file; everything else is uploaded as it is. */
export const isSoundKind = (kind: AssetPickerKind): kind is 'voice' | 'bgm' => kind === 'voice' || kind === 'bgm'
