// The timeline document: plain JSON, kept on the remix task. Field names are a file format.
// Times are integer ticks, 120000 per second; text and sticker geometry is percent of a 540x960 frame.

export interface FrameRate {
  numerator: number
  denominator: number
}

export interface MixProject {
  id: string
  duration: number
  frameRate: FrameRate
  tracks: MixTrack[]
  mixSettings?: MixSettings
  subtitleSettings?: SubtitleSettings
  trackHeightMode?: TrackHeightMode
  textGroupsCollapsed?: boolean
  activeSelection?: ActiveSelection
}

export type TrackHeightMode = 'large' | 'medium' | 'small'

export type MixTrackKind =
  'video' | 'edit' | 'sticker' | 'storyboard' | 'text' | 'voice' | 'composite' | 'bgm' | 'guide' | 'effect'

export interface MixTrack {
  id: string
  kind: MixTrackKind
  name: string
  /** Row height in px, already scaled by the height mode. */
  height: number
  clips: MixClip[]
  helperText?: string
  /** A placeholder that takes drops and holds no clips. */
  acceptsDrop: boolean
  locked: boolean
  muted: boolean
  visible: boolean
  textHidden?: boolean
  voiceGroupId?: string
  voiceLane?: 'subtitle' | 'audio'
  textGroupId?: string
  compositeId?: string
  compositeRole?: 'header' | 'video' | 'text' | 'sticker'
  compositeCollapsed?: boolean
  /** Kept out of the renumbering of video tracks. */
  preserveName?: boolean
}

export type MixClipKind = 'edit' | 'video' | 'voice' | 'audio' | 'text' | 'sticker' | 'effect' | 'composite'

export interface MixClip {
  id: string
  assetId: string
  kind: MixClipKind
  /** For text clips the text itself. */
  name: string
  secondaryLabel?: string
  color: string
  timelineStart: number
  timelineDuration: number
  sourceStart: number
  /** Span of the source that the clip plays: length x speed. */
  sourceDuration: number
  sourceTotalDuration: number
  placementMaxDuration: number
  trimmedDuration?: number
  speed?: number
  volume?: number
  audioMuted?: boolean
  audioManualOverride?: boolean
  mediaUrl?: string
  thumbnailUrl?: string
  previewSpriteUrl?: string
  spriteIndexJson?: string
  spriteSheetUrls?: string[]
  mediaMeta?: string
  storyboardClipId?: string
  storyboardOrder?: number
  storyboardHidden?: boolean
  importOrder?: number
  editSourceClipId?: string
  editSourceRootClipId?: string
  editSourceTrackId?: string
  editSourceTimelineStart?: number
  originalVoiceover?: boolean
  disabled?: boolean
  compositeSynced?: boolean
  voiceGroupId?: string
  textStyle?: TextStyle
  stickerStyle?: StickerStyle
  videoAdjust?: VideoAdjust
  videoTransform?: VideoTransform
  transition?: ClipTransition
}

/** A clip of kind "edit" on the storyboard track; its `id` and `assetId` are equal. */
export type StoryboardSlot = MixClip

export interface TextStyle {
  fontFamily: string
  fontSize: number
  color: string
  fontWeight: number
  fontStyle?: 'italic' | 'normal'
  textDecoration?: 'underline' | 'none'
  textAlign: 'left' | 'center' | 'right'
  verticalAlign: 'top' | 'middle' | 'bottom'
  letterSpacing: number
  lineSpacing: number
  positionX: number
  positionY: number
  boxAuto: boolean
  boxWidth?: number
  boxHeight?: number
  boxScaleX?: number
  boxScaleY?: number
  scale: number
  rotation: number
  opacity: number
  stroke: boolean
  strokeColor: string
  strokeWidth: number
  background: boolean
  backgroundMode: 'contain' | 'tight'
  backgroundColor: string
  backgroundOpacity: number
  backgroundRadius: number
  backgroundWidth: number
  backgroundHeight: number
  shadow?: boolean
  shadowColor?: string
  shadowOpacity?: number
  shadowBlur?: number
  shadowDistance?: number
  shadowAngle?: number
  /** Grapheme indexes that keyword mode highlights. */
  keywords?: number[]
  hidden: boolean
  /** Subtitles of the easy-mix road follow their own layout. */
  easyMixSubtitle?: boolean
}

export interface KeywordStyle {
  fontFamily?: string
  fontSize: number
  color: string
  bold: boolean
  underline: boolean
  italic: boolean
  stroke: boolean
  strokeColor: string
  strokeWidth: number
  shadow: boolean
  shadowColor: string
  shadowOpacity: number
  shadowBlur: number
  shadowDistance: number
  shadowAngle: number
}

export interface SubtitleSettings {
  mode: 'standard' | 'keyword'
  keywordStyle?: Partial<KeywordStyle>
}

export interface MixSettings {
  compositionMode: 'voice' | 'visual'
  voiceRule: 'random' | 'ordered'
}

export interface StickerStyle {
  positionX: number
  positionY: number
  widthPercent: number
  rotation: number
  opacity: number
}

/** Eight integers from -50 to 50, 0 being neutral. */
export interface VideoAdjust {
  temperature: number
  tint: number
  saturation: number
  brightness: number
  contrast: number
  highlights: number
  light: number
  sharpen: number
}

export interface VideoTransform {
  scale: number
  x: number
  y: number
  opacity: number
  rotation: number
}

export type TransitionType =
  'fade' | 'fadeblack' | 'dissolve' | 'wipeleft' | 'slideleft' | 'slideup' | 'circleopen' | 'pixelize'

export interface ClipTransition {
  type: TransitionType
  durationSeconds: number
}

/** Lies as JSON text in the `mediaMeta` of a synthesised voice clip, under the key `tts`. */
export interface TtsMediaMeta {
  clientUuid?: string
  voiceId?: number
  userVoiceId?: number
  ossKey?: string
  voiceName?: string
  sourceText?: string
  audioExpireTime?: string
  localPath?: string
}

export interface ActiveSelection {
  video?: Record<string, string>
  voice?: Record<string, string>
  bgmTrackId?: string
  selectedClipId?: string
  textGroupId?: string
}

/** How the timeline is stored on a task. */
export interface TimelineEditDocument {
  schema: 'quorix.timeline'
  version: 1
  savedAt: string
  coverUrl?: string
  project: MixProject
}
