import { useRef } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { type Mounted, mount } from '../../testing/mount'
import { useRestingFilms } from './use-resting-films'

const film = new URL('../../shell/samples/inspire-1-product.mp4', import.meta.url).href
let shown: Mounted
afterEach(() => {
  vi.useRealTimers()
  shown.unmount()
})

function Page({ isShown }: { isShown: boolean }) {
  const page = useRef<HTMLDivElement>(null)
  useRestingFilms(page, isShown)
  return (
    <div ref={page} hidden={!isShown}>
      <video src={film} muted />
    </div>
  )
}

test('a page lets its films go when it has been hidden for a minute, and goes on where they were', async () => {
  shown = mount(<Page isShown />)
  const video = shown.container.querySelector('video') as HTMLVideoElement
  await expect.poll(() => video.readyState).toBeGreaterThan(1)
  video.currentTime = 2
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const hide = (seconds: number) => {
    shown.draw(<Page isShown={false} />)
    vi.advanceTimersByTime(seconds * 1000)
    return video.hasAttribute('src')
  }
  expect(hide(59)).toBe(true)
  shown.draw(<Page isShown />)
  expect(hide(61)).toBe(false)
  shown.draw(<Page isShown />)
  vi.useRealTimers()
  await expect.poll(() => [video.src, video.readyState > 1, video.currentTime]).toEqual([film, true, 2])
})
