/*
 * Mounts the still, the filmstrip and the segment player with a sample video and checks what their
 * elements do. The mounted tree sits in one shared variable, which the helpers read and the
 * cleanup unmounts. Loading, seeking and playing take real time, so their results are polled for.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type Mounted, mount } from '../../testing/mount'
import { filmstripCells, SpriteFilmstripTrack } from './filmstrip'
import { SplitSegmentPlayer } from './split-segment-player'
import { VideoFrameStill } from './video-frame-still'

const film = new URL('../../shell/samples/inspire-1-product.mp4', import.meta.url).href
let shown: Mounted
afterEach(() => {
  shown.unmount()
  vi.useRealTimers()
})
const video = () => shown.container.querySelector('video') as HTMLVideoElement
const text = () => shown.container.textContent ?? ''

test('a still shows its frame; a link that stays dead is named until another one works', async () => {
  const onMetadata = vi.fn()
  shown = mount(<VideoFrameStill videoUrl={film} timeMs={1200} onMetadata={onMetadata} />)
  await expect.poll(() => video().currentTime).toBeCloseTo(1.2)
  expect(onMetadata).toHaveBeenLastCalledWith({
    durationSec: expect.any(Number),
    aspectRatio: expect.closeTo(9 / 16, 2),
  })
  shown.draw(<VideoFrameStill videoUrl={film} timeMs={9_999_999} />)
  // The wanted time lies far behind the end, so the seek is held 0.04 s before it.
  await expect.poll(() => video().duration - video().currentTime).toBeCloseTo(0.04)

  // The new key begins with a fresh component. Its box stays without words until the quick tries
  // are used up.
  shown.draw(<VideoFrameStill key="dead" videoUrl="data:video/mp4,none" timeMs={0} />)
  expect(text()).toBe('')
  await expect.poll(text).toBe('无画面')
  expect(video().checkVisibility()).toBe(false)
  // With the same key the component lives on, so the message has to go because the new file's
  // metadata arrived.
  shown.draw(<VideoFrameStill key="dead" videoUrl={film} timeMs={0} />)
  await expect.poll(text).toBe('')
})

test('thumbnails fill their strip exactly', () => {
  expect(filmstripCells(200)).toEqual([40, 40, 40, 40, 40])
  expect(filmstripCells(205)).toEqual([35, 34, 34, 34, 34, 34])
  expect([filmstripCells(0).length, filmstripCells(9000).length]).toEqual([0, 80])
})

test('a filmstrip seeks where the pointer goes', () => {
  const onSeekMs = vi.fn()
  const onSeekEnd = vi.fn()
  shown = mount(
    <div style={{ width: 400 }}>
      <SpriteFilmstripTrack rangeStartMs={1000} rangeEndMs={5000} currentTimeMs={2000} {...{ onSeekMs, onSeekEnd }} />
    </div>,
  )
  const strip = shown.container.querySelector('[data-testid=sprite-filmstrip-track]') as HTMLElement
  const { left } = strip.getBoundingClientRect()
  // 100 of 400 pixels is a quarter of the way: 1000 + 0.25 × 4000 = 2000. The move far to the
  // right is held at 5000.
  strip.dispatchEvent(new PointerEvent('pointerdown', { clientX: left + 100, bubbles: true }))
  window.dispatchEvent(new PointerEvent('pointermove', { clientX: left + 9999 }))
  window.dispatchEvent(new PointerEvent('pointerup'))
  // Comes after the release, so it must not add a third time.
  window.dispatchEvent(new PointerEvent('pointermove', { clientX: left }))
  expect(onSeekMs.mock.calls.flat()).toEqual([2000, 5000])
  expect(onSeekEnd).toHaveBeenCalledOnce()
})

test('a stretch of a video plays to its end, and from its start again', async () => {
  const onPlayingChange = vi.fn()
  const onTimeUpdate = vi.fn()
  const player = (fields = {}) => (
    <SplitSegmentPlayer
      label="前半段"
      videoUrl={film}
      startMs={1000}
      endMs={1400}
      {...{ onPlayingChange, onTimeUpdate }}
      {...fields}
    />
  )
  shown = mount(player())
  expect(text()).toContain('0.40s')
  await expect.poll(() => video().currentTime).toBe(1)
  // Browsers may refuse to play sound without a real gesture of the user, and a click from a
  // script is none.
  video().muted = true
  const press = () => shown.container.querySelector<HTMLElement>('.play-toggle')?.click()
  press()
  await expect.poll(() => onTimeUpdate.mock.lastCall).toEqual([1400])
  // The time told is the end itself, but the element rests 0.01 s before it, still within the
  // stretch.
  expect([video().paused, video().currentTime, onPlayingChange.mock.lastCall]).toEqual([true, 1.39, [false]])

  // Slowly, so that it still plays when the test looks.
  video().playbackRate = 0.1
  // 1.39 lies within 0.02 s of the end, so this press starts again from 1.
  press()
  await expect.poll(() => onPlayingChange.mock.lastCall).toEqual([true])
  expect(video().currentTime).toBeLessThan(1.39)
  shown.draw(player({ forcePaused: true }))
  await expect.poll(() => video().paused).toBe(true)
})
