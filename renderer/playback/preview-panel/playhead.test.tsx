/*
 * Draws the whole panel with a film of one clip, puts the time past its end, and then makes the
 * film longer.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '../../testing/mount'
import type { PlaybackVideoClip } from '../playback-snapshot'
import { MixPreviewPanel } from './mix-preview-panel'

const file = new URL('../../shell/samples/inspire-1-product.mp4', import.meta.url).href

test('a playhead behind the end stays there, and is followed as soon as the film reaches it', async () => {
  const told = vi.fn()
  const shown = mount(null)
  const draw = (timelineDuration: number, timelineTime: number, volume = 100) => {
    const clip: PlaybackVideoClip = {
      ...{ id: 'clip', assetId: '', file, speed: 1, muted: true, volume, sourceStart: 0, sourceDuration: 1 },
      ...{ timelineStart: 0, timelineDuration },
    }
    const film = { timelineDuration, timelineVideoClips: [clip], playbackVideoClipIds: ['clip'] }
    shown.draw(<MixPreviewPanel {...film} timelineTime={timelineTime} onTimelineTimeChange={told} />)
  }
  const time = () => shown.container.querySelector('[data-testid=mix-preview-timecode]')?.textContent
  // First a time inside the film, then 5 in a film of 3 seconds, which is shown as its end.
  draw(3, 0)
  draw(3, 5)
  await expect.poll(time).toBe('00:03:00')
  // Forgets earlier reports: only the redraw with another volume is judged, and it must not report
  // the clamped time back.
  told.mockClear()
  draw(3, 5, 50)
  await new Promise(requestAnimationFrame)
  expect(told).not.toHaveBeenCalled()
  // The film now lasts 6 seconds, so the same 5 can be reached.
  draw(6, 5)
  await expect.poll(time).toBe('00:05:00')
  shown.unmount()
})
