// What the timeline and the page around it say to each other.

import type { MaterialPayload } from '../../common/material'
import type {
  ClipTransition,
  KeywordStyle,
  MixClip,
  MixProject,
  MixSettings,
  MixTrack,
  StickerStyle,
  SubtitleSettings,
  TextStyle,
  VideoAdjust,
  VideoTransform,
} from '../../common/records/mix-project'
import type { VideoAdjustKey } from '../../common/video-look'
import type { RedubRequest, TtsMediaPatch } from '../model/commands/redub'
import type { SpeedFitCounts, SpeedFitOptions } from '../model/commands/speed-fit'
import type { ClipSettingsPatch, SettingsScope } from '../model/commands/video-settings'
import type { ScriptImportRow, TtsImportRow, VoiceImportMode } from '../model/commands/voice-import'
import type { ArrangeCounts, ArrangeOptions } from '../model/tidy/arrange'
import type { PlaybackSnapshot } from '../playback/playback-snapshot'
import type { PreviewMaterial } from '../playback/preview-material'
import type { MaterialFocusRequest } from '../shell/material-focus'

/** An order for the timeline, carried out once for each id above the last one seen on its prop. */
export type TimelineCommandRequest<Payload> = Payload & { requestId: number }

/** Parts that are given are applied in this order: settings, text, keywords, action. */
export interface SubtitleEdit {
  settings?: { mode?: SubtitleSettings['mode']; keywordStyle?: Partial<KeywordStyle> }
  segmentClipId?: string
  text?: string
  /** Grapheme indexes within the segment. */
  segmentKeywords?: readonly number[]
  action?: 'delete' | 'merge' | 'split'
  /** Graphemes before the cut. */
  charOffset?: number
}

/** Each prop holds the last order of its kind. */
export interface TimelineRequests {
  speedApplyRequest?: TimelineCommandRequest<{
    clipIds: readonly string[]
    mode: 'fill-single' | 'fill-storyboard'
    options?: SpeedFitOptions
  }>
  textClipRenameRequest?: TimelineCommandRequest<{ clipId: string; name: string }>
  textClipStyleRequest?: TimelineCommandRequest<{
    clipId: string
    clipIds?: readonly string[]
    patch: Partial<TextStyle>
    /** True when missing. */
    applyToAll?: boolean
  }>
  stickerStyleRequest?: TimelineCommandRequest<{ clipId: string; patch: Partial<StickerStyle> }>
  storyboardTransitionRequest?: TimelineCommandRequest<{ clipId: string; transition?: ClipTransition | null }>
  textClipSelectRequest?: TimelineCommandRequest<{ clipId: string }>
  videoClipSelectRequest?: TimelineCommandRequest<{ clipId: string }>
  bgmSettingsRequest?: TimelineCommandRequest<{
    clipId: string
    patch: ClipSettingsPatch
    scope?: 'clip' | 'track' | 'all'
  }>
  voiceSettingsRequest?: TimelineCommandRequest<{ clipId: string; patch: ClipSettingsPatch; scope?: SettingsScope }>
  videoSettingsRequest?: TimelineCommandRequest<{
    clipId: string
    clipIds?: readonly string[]
    patch: ClipSettingsPatch
    scope?: SettingsScope
  }>
  videoAdjustRequest?: TimelineCommandRequest<{
    clipId: string
    clipIds?: readonly string[]
    patch: Partial<VideoAdjust>
    resetKeys?: readonly VideoAdjustKey[]
  }>
  videoTransformRequest?: TimelineCommandRequest<{
    clipId: string
    clipIds?: readonly string[]
    patch: Partial<VideoTransform>
  }>
  scriptVoiceImportRequest?: TimelineCommandRequest<{ rows: readonly ScriptImportRow[]; mode: VoiceImportMode }>
  voiceTtsImportRequest?: TimelineCommandRequest<{
    rows: readonly TtsImportRow[]
    mode: VoiceImportMode
    speed?: number
  }>
  voiceRedubRequest?: TimelineCommandRequest<{ input: RedubRequest }>
  voiceTtsMediaPatchRequest?: TimelineCommandRequest<{ patches: readonly TtsMediaPatch[] }>
  arrangeRequest?: TimelineCommandRequest<{ options: ArrangeOptions }>
  musicAddRequest?: TimelineCommandRequest<{ material: MaterialPayload }>
  stickerAddRequest?: TimelineCommandRequest<{ material: MaterialPayload }>
  compositionSettingsRequest?: TimelineCommandRequest<{ settings: MixSettings }>
  subtitleEditRequest?: TimelineCommandRequest<SubtitleEdit>
  /** Ignored while the user drags the playhead. A place or shot that he sought may lie outside of what the preview plays. */
  playheadRequest?: TimelineCommandRequest<{ seconds: number; isSought?: boolean; shotId?: string }>
}

/** Called with nothing, or an empty list, when a kind loses the selection. */
export interface TimelineSelectionCallbacks {
  onSelectTextClip?: (clip?: MixClip, track?: MixTrack) => void
  onSelectTextClipBatch?: (clips: readonly MixClip[]) => void
  onSelectVideoClip?: (clip?: MixClip, track?: MixTrack) => void
  onSelectVideoClipBatch?: (clips: readonly MixClip[]) => void
  onSelectBgmClip?: (clip?: MixClip, track?: MixTrack) => void
  /** A copy on the edit track answers the voice clip that it stands for. */
  onSelectVoiceClip?: (clip?: MixClip, track?: MixTrack) => void
}

export interface TimelineResultCallbacks {
  onSpeedApplyResult?: (counts: SpeedFitCounts) => void
  onBgmSettingsResult?: (scope: 'track' | 'all', changed: boolean) => void
  onVoiceSettingsResult?: (scope: SettingsScope, changed: boolean) => void
  onVideoSettingsResult?: (scope: SettingsScope, changed: boolean) => void
  onScriptVoiceImportResult?: (mode: VoiceImportMode, changed: boolean) => void
  onVoiceTtsImportResult?: (mode: VoiceImportMode, changed: boolean) => void
  onVoiceRedubResult?: (changed: boolean) => void
  onVoiceTtsMediaPatchResult?: (changed: boolean) => void
  onArrangeResult?: (counts: ArrangeCounts) => void
}

export interface TimelineEditorProps extends TimelineRequests, TimelineSelectionCallbacks, TimelineResultCallbacks {
  /** A new one starts the history anew. Without one the timeline begins empty. */
  initialProject?: MixProject
  /** Key of the page; shortcuts work only while it is on screen. */
  activityPageKey?: string
  materialFocusRequest?: MaterialFocusRequest
  /** Counters: each rise begins or ends a gesture on the preview, which is one undo step. */
  editGestureStart?: number
  editGestureEnd?: number
  /** Material that the preview plays by itself, and its time. */
  activeMediaId?: string
  mediaCurrentTime?: number
  onTimelineStateChange?: (snapshot: PlaybackSnapshot) => void
  onSelectMedia?: (material: PreviewMaterial) => void
  onRequestReadPanel?: (clip: MixClip, track?: MixTrack) => void
  /** Source time of the picture at the playhead, else the timeline's time. */
  onSeekMedia?: (sourceSeconds: number, pause?: boolean, timelineSeconds?: number) => void
  onTogglePlayback?: () => void
  onInteractStart?: () => void
  onArrange?: () => void
  /** Gives a function that moves the drawn playhead at once, without drawing the page; nothing when it ends. */
  onRegisterPlayheadSink?: (sink: ((seconds: number) => void) | undefined) => void
}
