// For tests: the preview in a page that can be hidden and left, and that keeps what the user changes on the picture.
import { useState } from 'react'
import type { StickerStyle, TextStyle, VideoTransform } from '../../../common/records/mix-project'
import { VIDEO_TRANSFORM_DEFAULT } from '../../../common/video-look'
import { defaultStickerStyle, defaultTextStyle } from '../../model/document/clip-defaults'
import { mount } from '../../testing/mount'
import type { PlaybackVideoClip } from '../playback-snapshot'
import { MixPreviewPanel } from '../preview-panel/mix-preview-panel'

const SECONDS = 1.5
/**
 * The files are expected at the root of the server that this page comes from.
 */
const at = (name: string) => `${location.origin}/${name}`
/**
 * Shared by the text, the sticker and the music, which therefore last as long as the three clips
 * together: 4.5 s.
 */
const span = { timelineStart: 0, timelineDuration: 3 * SECONDS }

/**
 * Three clips without a gap, at 0, 1.5 and 3 s, each playing its file from the beginning.
 */
const videoClips = ['first.mp4', 'second.mp4', 'third.mp4'].map(
  (name, index): PlaybackVideoClip => ({
    ...{ id: `clip-${index}`, assetId: '', name, file: at(name), speed: 1, muted: false, volume: 100 },
    ...{ timelineStart: index * SECONDS, timelineDuration: SECONDS, sourceStart: 0, sourceDuration: SECONDS },
  }),
)
const music = { id: 'song', trackId: 'm', file: at('song.wav'), muted: false, volume: 50, speed: 1 }
const content = {
  timelineDuration: span.timelineDuration,
  playbackVideoClipIds: videoClips.map(({ id }) => id),
  bgmClips: [{ ...music, ...span, sourceStart: 0, sourceDuration: span.timelineDuration }],
  activeBgmTrackId: 'm',
}

interface Edits {
  text: TextStyle
  sticker: StickerStyle
  video: VideoTransform
}

const editedTimeline = {
  edits: undefined as Edits | undefined,
  /** How often something changed within each gesture. */
  gestures: [] as number[],
  /** Every element that ever played. */
  played: new Set<HTMLMediaElement>(),
  // `page` is set only by the last line of the module, so this can't be called before that.
  leave: () => page.unmount(),
}

function Page() {
  // One id for all kinds of clips, so selecting one drops the selection of any other.
  const [selected, select] = useState('')
  const [edits, setEdits] = useState<Edits>({
    text: { ...defaultTextStyle(), fontFamily: 'HYYouRanTiJ' },
    sticker: { ...defaultStickerStyle(), positionY: 25 },
    video: VIDEO_TRANSFORM_DEFAULT,
  })
  // Written with each draw, so a reader sees the state as last drawn, not a change that still
  // waits.
  editedTimeline.edits = edits
  const change = <Kind extends keyof Edits>(kind: Kind, patch: Partial<Edits[Kind]>) => {
    // Counts for the latest gesture: its start pushed 0, and two changes make that 2. A change
    // before any gesture opens an entry of its own, so an empty list becomes [1].
    editedTimeline.gestures.push((editedTimeline.gestures.pop() ?? 0) + 1)
    // Builds on the last state, so several changes before the next draw add up, and fields outside
    // the patch keep their values.
    setEdits((last) => ({ ...last, [kind]: { ...last[kind], ...patch } }))
  }
  return (
    <div className="page-keepalive">
      <MixPreviewPanel
        {...content}
        timelineVideoClips={videoClips.map((clip, index) => (index ? clip : { ...clip, videoTransform: edits.video }))}
        timelineTextClips={[
          {
            ...{ id: 'text', text: '早晚各两滴', ...span, style: edits.text },
            active: true,
            textHidden: false,
            composite: false,
          },
        ]}
        timelineStickerClips={[
          {
            ...{ id: 'sticker', url: at('sticker.png'), ...span },
            style: edits.sticker,
            selected: selected === 'sticker',
            composite: false,
          },
        ]}
        selectedTimelineTextClipId={selected}
        selectedVideoFrame={selected === 'clip-0' ? { clipId: selected, transform: edits.video } : undefined}
        layoutFrame={{ left: 0, top: 0, width: 600, height: 560 }}
        onSelectTimelineTextClip={select}
        onSelectTimelineStickerClip={select}
        onActivateVideoClip={select}
        onTimelineTextPositionChange={(_id, positionX, positionY) => change('text', { positionX, positionY })}
        onTimelineTextBoxChange={(_id, boxScaleX, boxScaleY, _size, scale) =>
          change('text', { boxScaleX, boxScaleY, scale, boxAuto: false })
        }
        onTimelineTextRotationChange={(_id, rotation) => change('text', { rotation })}
        onTimelineStickerStyleChange={(_id, patch) => change('sticker', patch)}
        onVideoFrameChange={(patch) => change('video', patch)}
        onEditGestureStart={() => editedTimeline.gestures.push(0)}
      />
    </div>
  )
}

/**
 * The browser's own method, kept so that the replacement can still call it.
 */
const play = HTMLMediaElement.prototype.play
// Catches elements that are never put into the document too, which a search of the page would
// miss. It has to be a `function`, since `this` is the element; the promise is passed on because
// players wait for it or catch its failure.
HTMLMediaElement.prototype.play = function (this: HTMLMediaElement) {
  editedTimeline.played.add(this)
  return play.call(this)
}

declare global {
  interface Window {
    editedTimeline: typeof editedTimeline
  }
}
window.editedTimeline = editedTimeline
export type EditedTimeline = typeof editedTimeline
/**
 * Comes last: the first draw writes to `editedTimeline`, and `play` has to be replaced before any
 * player can use it.
 */
const page = mount(<Page />)
