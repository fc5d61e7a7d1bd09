// For measures: the preview as its page keeps it, playing clips that lie beside it.
import { useEffect, useMemo, useState } from 'react'
import { mount } from '../../testing/mount'
import type { PlaybackVideoClip } from '../playback-snapshot'
import type { PreviewSeekRequest } from '../preview-material'
import { MixPreviewPanel } from '../preview-panel/mix-preview-panel'
import { watchPictures } from './seen-pictures'

interface Timeline {
  clips: number
  /**
   * The length of each clip, not of the whole: 10 clips of 3 s make a timeline of 30 s.
   */
  seconds: number
  /**
   * Dealt out in turn: with [1, 2], clips 0, 2 and 4 run at 1, and clips 1, 3 and 5 at 2.
   */
  speeds?: readonly number[]
  /**
   * Left out or 0, there are no transitions; otherwise one begins at the start of each clip but
   * the first.
   */
  transitionSeconds?: number
}

/**
 * Clips and voices go round these files, so clip 6 plays `clip1.mp4` again.
 */
const FILES = 6
/** As on the page at its design size. */
const LAYOUT = { left: 0, top: 0, width: 607, height: 530 }
const at = (name: string) => `${location.origin}/${name}`

function contentOf({ clips, seconds, speeds = [1], transitionSeconds = 0 }: Timeline) {
  // A faster clip uses up more of its file: 3 s at speed 2 need 6 s of source. Sources begin at 0,
  // 1 or 2 s in turn, so two of three clips start inside their file.
  const videoClips = Array.from({ length: clips }, (_, index): PlaybackVideoClip => {
    const speed = speeds[index % speeds.length] ?? 1
    return {
      ...{
        id: `clip-${index}`,
        assetId: '',
        file: at(`clip${1 + (index % FILES)}.mp4`),
        speed,
        muted: true,
        volume: 100,
      },
      ...{ timelineStart: index * seconds, timelineDuration: seconds },
      ...{ sourceStart: index % 3, sourceDuration: seconds * speed },
    }
  })
  return {
    timelineDuration: clips * seconds,
    timelineVideoClips: videoClips,
    playbackVideoClipIds: videoClips.map(({ id }) => id),
    timelineTransitions: transitionSeconds
      ? videoClips.slice(1).map(({ timelineStart: startSeconds }) => ({
          ...{ startSeconds, durationSeconds: transitionSeconds, type: 'fade' as const },
        }))
      : [],
    timelineVoiceClips: videoClips.map(({ id, timelineStart }, index) => ({
      ...{ id: `voice-${id}`, file: at(`voice${1 + (index % FILES)}.mp3`), timelineStart },
      ...{ timelineDuration: seconds - 0.2, sourceStart: 0, volume: 100, speed: 1 },
    })),
    bgmClips: [
      {
        ...{ id: 'song', trackId: 'music', file: at('music.mp3'), timelineStart: 0, timelineDuration: clips * seconds },
        ...{ sourceStart: 0, sourceDuration: clips * seconds, muted: false, volume: 50, speed: 1 },
      },
    ],
    activeBgmTrackId: 'music',
  }
}

const pictures = watchPictures(30)
/** Seconds between each voice that is heard and the playhead. */
const voiceDistances: number[] = []

function Page({ timeline }: { timeline: Timeline }) {
  // Kept while the timeline is the same, so that a seek or a toggle does not hand the panel new
  // lists of clips.
  const content = useMemo(() => contentOf(timeline), [timeline])
  // A counter rather than a flag: each press gives a value that was not there before. The growing
  // `requestId` of a seek does the same for two seeks to one time.
  const [toggles, setToggles] = useState(0)
  const [seekRequest, request] = useState<PreviewSeekRequest>()
  useEffect(() => {
    const toggle = (event: KeyboardEvent) => {
      if (event.code !== 'Space') return
      // Space would otherwise scroll the page.
      event.preventDefault()
      // The event's own time stamp, on the clock of `performance.now()`, so the time until this
      // handler ran counts as well.
      Object.assign(window.measuredPanel, { pressedAt: event.timeStamp })
      setToggles((count) => count + 1)
    }
    document.addEventListener('keydown', toggle)
    return () => document.removeEventListener('keydown', toggle)
  }, [])
  const listen = (time: number) => {
    for (const voice of document.querySelectorAll<HTMLAudioElement>('[data-testid="mix-preview-voice-audio"]')) {
      const clip = content.timelineVoiceClips.find(({ id }) => id === voice.dataset.clipId)
      // Where the voice should be. With the playhead at 7.5 and the clip starting at 6 that is
      // 1.5; an element at 1.45 then gives -0.05, so a negative distance means it lags. This holds
      // because the voices here have speed 1 and begin at 0 in their files.
      const place = time - (clip?.timelineStart ?? 0)
      // What has just been started is still on its way to the loudspeaker.
      if (clip && !voice.paused && place >= 0 && place < clip.timelineDuration)
        voiceDistances.push(voice.currentTime - place)
    }
  }
  return (
    <MixPreviewPanel
      {...content}
      timelineTime={seekRequest?.seconds ?? 0}
      seekRequest={seekRequest}
      playbackToggleRequest={toggles}
      layoutFrame={LAYOUT}
      onTimelineTimeChange={(time, forced) => !forced && listen(time)}
      onTimelineSeek={(seconds, pause) =>
        request((last) => ({ requestId: (last?.requestId ?? 0) + 1, seconds, pause, mode: 'timeline' }))
      }
    />
  )
}

let shown: ReturnType<typeof mount> | undefined
const measuredPanel = {
  pressedAt: 0,
  pictures,
  voiceDistances,
  // Takes the former panel away first, so two never play at once. Distances already gathered stay
  // in the list.
  open(timeline: Timeline) {
    shown?.unmount()
    shown = mount(<Page timeline={timeline} />)
  },
}

declare global {
  interface Window {
    measuredPanel: typeof measuredPanel
  }
}
window.measuredPanel = measuredPanel
export type MeasuredPanel = typeof measuredPanel
