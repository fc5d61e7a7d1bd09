import type { MixClip, MixTrack } from '../../common/records/mix-project'
import { type I18nKey, type MessageValues, translate } from '../i18n/translate'

type Translate = (key: I18nKey, values?: MessageValues) => string
/** Built-in names as documents store them, and the key of the text shown for each; a number in the name fills {index}. */
type Labels = readonly (readonly [pattern: RegExp, key: I18nKey])[]

const CLIP_NAMES: Labels = [
  [/^分镜\s*(\d+)$/, 'clipLabel.storyboard'],
  [/^口播\s*(\d+)$/, 'clipLabel.voiceover'],
  [/^默认文本$/, 'clipLabel.defaultText'],
  [/^原视频$/, 'clipLabel.originalVideo'],
]

const TRACK_NAMES: Labels = [
  [/^拖入视频$/, 'trackHeader.nameDropVideo'],
  [/^拖入音频$/, 'trackHeader.nameDropAudio'],
  [/^视频\s*(\d+)$/, 'trackHeader.nameVideoIndexed'],
  [/^视频$/, 'trackHeader.nameVideo'],
  [/^原视频(?:轨道)?$/, 'trackHeader.nameOriginalVideo'],
  [/^(?:音频|背景音乐)\s*(\d+)$/, 'trackHeader.nameAudioIndexed'],
  [/^(?:音频|背景音乐)$/, 'trackHeader.nameAudio'],
  [/^剪辑轨道$/, 'trackHeader.nameEdit'],
  [/^预设分镜轨道$/, 'trackHeader.nameStoryboard'],
  [/^贴纸$/, 'trackHeader.nameSticker'],
  [/^文本$/, 'trackHeader.nameText'],
  [/^复合轨道$/, 'trackHeader.compositeName'],
  [/^默认口播\s*·\s*字幕$/, 'trackHeader.nameDefaultVoiceSubtitle'],
  [/^默认口播\s*·\s*音频$/, 'trackHeader.nameDefaultVoiceAudio'],
  [/^口播\s*(\d+)\s*·\s*字幕$/, 'trackHeader.nameVoiceSubtitleIndexed'],
  [/^口播\s*(\d+)\s*·\s*音频$/, 'trackHeader.nameVoiceAudioIndexed'],
  [/^口播字幕\s*(\d+)$/, 'trackHeader.nameVoiceSubtitleIndexed'],
  [/^口播音频\s*(\d+)$/, 'trackHeader.nameVoiceAudioIndexed'],
  [/^口播字幕$/, 'trackHeader.nameVoiceSubtitle'],
  [/^口播音频$/, 'trackHeader.nameVoiceAudio'],
]

const TRACK_HINTS: Labels = [
  [/^从素材库拖入视频$/, 'trackHeader.helperDropVideo'],
  [/^拖入新视频素材$/, 'trackHeader.helperDropNewVideo'],
  [/^从音乐库拖入背景音乐$/, 'trackHeader.helperDropBgm'],
  [/^首个视频入轨后自动建立初始分镜$/, 'trackHeader.helperStoryboard'],
  [/^单槽剪辑轨/, 'trackHeader.helperEdit'],
  [/^根据分镜自动生成默认字幕片段$/, 'trackHeader.helperDefaultVoiceSubtitle'],
  [/^根据分镜自动生成默认口播音频片段$/, 'trackHeader.helperDefaultVoiceAudio'],
]

function localize(text: string, labels: Labels, t: Translate): string {
  for (const [pattern, key] of labels) {
    const match = pattern.exec(text)
    if (match) return t(key, match[1] === undefined ? undefined : { index: match[1] })
  }
  return text
}

/** Names that the user or a material gave are shown as they are. */
export const localizedClipLabel = (clip: Pick<MixClip, 'name'>, t: Translate = translate): string =>
  localize(clip.name, CLIP_NAMES, t)

export const localizedTrackName = (track: Pick<MixTrack, 'name'>, t: Translate = translate): string =>
  localize(track.name, TRACK_NAMES, t)

export const localizedTrackHelper = (
  track: Pick<MixTrack, 'helperText'>,
  t: Translate = translate,
): string | undefined => (track.helperText ? localize(track.helperText, TRACK_HINTS, t) : undefined)
