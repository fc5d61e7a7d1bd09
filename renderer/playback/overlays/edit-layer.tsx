// Takes the pointer and the keys where texts, stickers and videos lie on the picture.
import { useMemo, useSyncExternalStore } from 'react'
import type { ContentRect } from '../../../common/frame-layout'
import { resolveTextStyle } from '../../../common/text/style'
import { normalizeCompositeVideoTransform, normalizeVideoTransform } from '../../../common/video-look'
import { useI18n } from '../../i18n/locale'
import { defaultStickerStyle } from '../../model/document/clip-defaults'
import type { PlaybackStickerClip, PlaybackTextClip, PlaybackVideoClip } from '../playback-snapshot'
import type { OverlayCallbacks, TimelineOverlays } from '../preview-panel/panel-props'
import { stickerWidthPercent } from '../stage/film-stickers'
import { usePlayerValue, useStagedClips } from '../stage/use-player'
import { textSheet } from '../texts/text-sheet'
import { type Box, designFrame, frameOnVideo, type Handle, pointIn } from './geometry'
import { OverlayBox, type OverlayBoxProps } from './overlay-box'
import { editSticker, editText, editVideo } from './overlay-edits'
import { isShownText, placedSticker, type TimelineLayersProps } from './timeline-layers'
import { fontsVersion, layoutTimelineText, subscribeFonts, videoBelow } from './timeline-texts'
import { useImageAspect } from './use-image-aspect'

import './edit-layer.css'

const CORNERS: readonly Handle[] = ['nw', 'ne', 'sw', 'se']
const WITH_KNOB: readonly Handle[] = [...CORNERS, 'rotate']
/**
 * Without the knob: TextBox adds 'rotate' only when there is a callback that takes the rotation.
 */
const TEXT_HANDLES: readonly Handle[] = [...CORNERS, 'w', 'e']

export interface EditLayerProps
  extends TimelineLayersProps,
    OverlayCallbacks,
    Pick<TimelineOverlays, 'selectedVideoFrame' | 'selectedTimelineTextClipId'> {
  /** Of the picture on the stage. */
  rect: ContentRect
}

/**
 * What EditLayer hands down to its boxes: its own props, plus the stage and the gesture callbacks
 * that OverlayBox needs.
 */
type Shared = EditLayerProps & Pick<OverlayBoxProps, 'stage' | 'onStart' | 'onEnd'>

export function EditLayer(props: EditLayerProps) {
  const { player, rect, texts, stickers, composites } = props
  // The value itself is not used. A new fonts version renders the layer again, so that the text
  // boxes ask for their layout anew.
  useSyncExternalStore(subscribeFonts, fontsVersion)
  const shown = useMemo(() => texts.filter(isShownText), [texts])
  // The stage is worked out from the picture, which has to be centred on it: with 100 px to its
  // left and a width of 800, the stage is 2 * 100 + 800 = 1000 px wide. These members come after
  // the spread props and so win over any of the same name.
  const shared: Shared = {
    ...props,
    stage: { width: 2 * rect.left + rect.width, height: 2 * rect.top + rect.height },
    // Playback stops before the gesture is announced, so the clip doesn't move on or leave the
    // stage under the pointer.
    onStart() {
      player.pause()
      props.onEditGestureStart?.()
    },
    onEnd: () => props.onEditGestureEnd?.(),
  }
  // This call and the two inside the markup below are hooks: they have to run on every render in
  // the same order, so none of them may become conditional.
  const visible = useStagedClips(player, composites, 0)
  return (
    <div className="edit-layer">
      <MainVideoBox {...shared} />
      {visible.map(({ clip }) => (
        <CompositeBox key={clip.id} {...shared} clip={clip} />
      ))}
      {useStagedClips(player, stickers, 0).map(({ clip }) => (
        <StickerBox key={clip.id} {...shared} clip={clip} />
      ))}
      {useStagedClips(player, shown, 0).map(({ clip }) => (
        <TextBox key={clip.id} {...shared} clip={clip} />
      ))}
    </div>
  )
}

/**
 * A box is placed by its centre, a ContentRect by its top left corner: left 100 and width 800 give
 * x = 500.
 */
const rectBox = (rect: ContentRect): Box => ({
  x: rect.left + rect.width / 2,
  y: rect.top + rect.height / 2,
  width: rect.width,
  height: rect.height,
  rotation: 0,
})

/**
 * `box` is the outline that can be grabbed; `frame` is the area that the transform is relative to.
 * Both are in pixels of the stage.
 */
interface VideoBoxProps extends Shared {
  clipId: string
  box: Box
  frame: Box
  transform: ReturnType<typeof normalizeVideoTransform>
}

/**
 * Serves the main video and the composites alike. An arrow key moves by a hundredth of the frame,
 * which is 8 px across a frame of 800. Changes go out as a patch without the clip's id, unlike
 * those of stickers.
 */
function VideoBox({ clipId, box, frame, transform, ...props }: VideoBoxProps) {
  const { t } = useI18n()
  const { selectedVideoFrame, onActivateVideoClip, onVideoFrameChange } = props
  const isSelected = selectedVideoFrame?.clipId === clipId
  return (
    <OverlayBox
      {...props}
      kind="video"
      label={t('previewPanel.moveVideo')}
      box={box}
      keyStep={{ x: frame.width / 100, y: frame.height / 100 }}
      handles={WITH_KNOB}
      isSelected={isSelected}
      onSelect={() => onActivateVideoClip?.(clipId)}
      begin={(press) => editVideo({ box, frame }, transform, press, (patch) => onVideoFrameChange?.(patch))}
      data={{
        'data-testid': isSelected ? 'timeline-video-frame' : 'timeline-video-select-layer',
        'data-video-frame-clip-id': clipId,
      }}
    />
  )
}

function MainVideoBox(props: Shared) {
  const { player, rect, selectedVideoFrame } = props
  const segment = usePlayerValue(player, (now) => now.segment)
  // With no segment at this moment there is no main video to grab.
  if (!segment) return null
  const isSelected = selectedVideoFrame?.clipId === segment.id
  // Until it is selected, the whole picture can be pressed, wherever the clip has been moved to.
  const transform = normalizeVideoTransform(isSelected ? selectedVideoFrame.transform : undefined)
  // The main video is measured against the whole picture, while composites, stickers and texts go
  // by the design frame.
  const frame = rectBox(rect)
  return <VideoBox {...props} {...{ frame, transform }} clipId={segment.id} box={frameOnVideo(frame, transform)} />
}

function CompositeBox({ clip, ...props }: Shared & { clip: PlaybackVideoClip }) {
  const frame = designFrame(props.rect)
  const aspect = usePlayerValue(props.player, (now) => now.aspectOfPicture(clip.id))
  const transform = normalizeCompositeVideoTransform(clip.videoTransform)
  const carried = frameOnVideo(frame, transform)
  // Width, centre and rotation come from the transform, the height from the picture's own shape:
  // 400 px wide at an aspect of 2 makes 200 px high. Until the aspect is known, the height of the
  // transformed frame stands in.
  const box = { ...carried, height: aspect ? carried.width / aspect : carried.height }
  return <VideoBox {...props} {...{ box, frame, transform }} clipId={clip.id} />
}

function StickerBox({ clip, ...props }: Shared & { clip: PlaybackStickerClip }) {
  const { t } = useI18n()
  const { rect, composites, onSelectTimelineStickerClip, onTimelineStickerStyleChange } = props
  const aspect = useImageAspect(clip.url || clip.previewUrl || '')
  const column = designFrame(rect)
  // This is the style as placed on the picture, which can depend on the composites. It only serves
  // to draw the box; edits start from `own` below.
  const { style } = placedSticker(clip, composites)
  // The width is a percentage of the column and the height follows from the image: in a column of
  // 300 px, 20 percent gives 60 px, and an aspect of 1.5 then makes it 40 px high.
  const width = (column.width * stickerWidthPercent(style)) / 100
  const box = {
    ...pointIn(column, style?.positionX ?? 50, style?.positionY ?? 50),
    width,
    height: width / aspect,
    rotation: style?.rotation ?? 0,
  }
  // A sticker that belongs to a composite is edited relative to the video below it, looked up at
  // the start of the clip; any other one relative to the column.
  const frame = clip.composite ? frameOnVideo(column, videoBelow(composites, clip.timelineStart)) : column
  // The clip's own values are spread last and so win over the defaults. Edits get this style
  // rather than the placed one, or the placement by the video below would be written into the
  // clip.
  const own = { ...defaultStickerStyle(), ...clip.style }
  return (
    <OverlayBox
      {...props}
      kind="sticker"
      label={t('previewPanel.moveSticker')}
      box={box}
      handles={WITH_KNOB}
      isSelected={clip.selected}
      onSelect={() => onSelectTimelineStickerClip?.(clip.id)}
      begin={(press) =>
        editSticker({ box, frame }, own, press, (patch) => onTimelineStickerStyleChange?.(clip.id, patch))
      }
      data={{
        'data-testid': 'timeline-sticker-overlay',
        'data-sticker-clip-id': clip.id,
        'data-sticker-selected': clip.selected,
      }}
    />
  )
}

function TextBox({ clip, ...props }: Shared & { clip: PlaybackTextClip }) {
  const { t } = useI18n()
  const { rect, composites, keywordPaint, selectedTimelineTextClipId, onSelectTimelineTextClip } = props
  const column = designFrame(rect)
  // Position, size and rotation of the box are taken from the laid out text, so that the box fits
  // what the layout yields rather than the raw style of the clip.
  const layout = layoutTimelineText(clip, keywordPaint, composites)
  // The sheet is built again only when the layout is a different object.
  const sheet = useMemo(() => textSheet(layout), [layout])
  // Turns units of the sheet into pixels: a column 480 px high gives 0.5, so a sheet 200 wide gets
  // a box of 100 px.
  const scale = column.height / 960
  const box = {
    ...pointIn(column, sheet.style.positionX, sheet.style.positionY),
    width: sheet.width * scale,
    height: sheet.height * scale,
    rotation: sheet.style.rotation,
  }
  const frame = clip.composite ? frameOnVideo(column, videoBelow(composites, clip.timelineStart)) : column
  // As with stickers, an edit starts from the clip's own style, here with its gaps resolved, and
  // not from the style of the sheet that placed the box.
  const style = resolveTextStyle(clip.style)
  // Selection of a text comes from the props, whereas a sticker carries it on the clip itself.
  const isSelected = clip.id === selectedTimelineTextClipId
  return (
    <OverlayBox
      {...props}
      kind="text"
      label={t('previewPanel.moveText', { text: clip.text })}
      box={box}
      handles={props.onTimelineTextRotationChange ? [...TEXT_HANDLES, 'rotate'] : TEXT_HANDLES}
      isSelected={isSelected}
      onSelect={() => onSelectTimelineTextClip?.(clip.id)}
      begin={(press) => editText({ box, frame }, { id: clip.id, text: clip.text, style }, press, props)}
      data={{
        'data-testid': 'timeline-subtitle-overlay',
        'data-subtitle-clip-id': clip.id,
        'data-subtitle-selected': isSelected,
      }}
    />
  )
}
