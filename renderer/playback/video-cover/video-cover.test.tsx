import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount } from '../../testing/mount'
import { formatPlaybackTime } from './preview-player'
import { InspireVideoCover } from './video-cover'

let page: Mounted | undefined
afterEach(() => page?.unmount())

test('tools of a cover never open the card; without a film there is nothing to play', () => {
  const clicks: string[] = []
  const card = (mediaUrl: string, busy = false) => (
    // biome-ignore lint/a11y: stands for the card's own press handler
    <div onClick={() => clicks.push('card')}>
      <InspireVideoCover
        mediaUrl={mediaUrl}
        sideLabel="unused"
        onSideClick={() => clicks.push('unused')}
        sideActions={[{ key: 'copy', label: '裂变', busy, onClick: () => clicks.push('side') }]}
        centerActions={[{ key: 'pro', label: '去专业混剪', onClick: () => clicks.push('centre') }]}
      />
    </div>
  )
  page = mount(card(' '))
  const button = (name: string) => page?.container.querySelector<HTMLButtonElement>(name)
  expect(button('.home-inspire__play-btn')).toBeNull()
  button('.home-inspire__side-item')?.click()
  button('[data-testid=cover-center-action-pro]')?.click()
  page.draw(card('missing.mp4', true))
  button('.home-inspire__side-item')?.click()
  button('.home-inspire__play-btn')?.click()
  expect(clicks).toEqual(['side', 'centre'])
})

/** A moving square, for half a second from its first picture on: a busy machine takes a while to bring that. */
async function film(): Promise<string> {
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')
  const recorder = new MediaRecorder(canvas.captureStream(20), { mimeType: 'video/webm' })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => {
    if (data.size && !pieces.length) setTimeout(() => recorder.stop(), 500)
    if (data.size) pieces.push(data)
  }
  const recorded = new Promise((resolve) => recorder.addEventListener('stop', resolve))
  const drawing = setInterval(() => context?.fillRect(Math.random() * 200, 20, 40, 40), 20)
  recorder.start(50)
  await recorded
  clearInterval(drawing)
  return URL.createObjectURL(new Blob(pieces))
}

test('the preview plays from the start, stops at a click, and leaves the card with its still', async () => {
  page = mount(<InspireVideoCover mediaUrl={await film()} />)
  const still = page.container.querySelector('video') as HTMLVideoElement
  await expect.poll(() => still.currentTime).toBeCloseTo(0.1, 1)
  await userEvent.hover(still)
  const playButton = page.container.querySelector('.home-inspire__play-btn') as HTMLElement
  await userEvent.click(playButton)
  const player = () => document.querySelector<HTMLVideoElement>('.home-inspire-preview__video')
  await expect.poll(() => player()?.currentTime).toBeGreaterThan(0)
  player()?.click()
  await expect.poll(() => document.querySelector('.home-inspire-preview [aria-label="播放"]')).not.toBeNull()
  document.querySelector<HTMLElement>('[aria-label="关闭"]')?.click()
  await expect.poll(player).toBeNull()
  expect(document.activeElement).toBe(playButton)
})

test('playing time', () => {
  expect([-1, Number.POSITIVE_INFINITY, 65.9, 3600].map(formatPlaybackTime)).toEqual(['0:00', '0:00', '1:05', '60:00'])
})
