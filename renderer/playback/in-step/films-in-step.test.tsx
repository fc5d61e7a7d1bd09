/*
 * Runs real video elements through FilmsInStep and checks where they come to rest, what ends
 * playback and which films hold up the others. Elements come from film(), which also notes them
 * for the cleanup after the test. Files load and seek in their own time, so positions and ends are
 * polled rather than read once.
 */
import { afterEach, expect, test } from 'vitest'
import { FilmsInStep } from './films-in-step'

/** 8 seconds. */
const FILE = new URL('../../shell/samples/inspire-1-product.mp4', import.meta.url).href
const opened: HTMLVideoElement[] = []
// splice(0) empties the list while handing it over, so the next test starts with none. Dropping
// the source and calling load() makes the element let go of its file.
afterEach(() => {
  for (const video of opened.splice(0)) {
    video.removeAttribute('src')
    video.load()
  }
})

function film(src = FILE): HTMLVideoElement {
  const video = document.createElement('video')
  // Browsers may refuse to play sound without a user gesture; muted films are let through.
  video.muted = true
  video.src = src
  opened.push(video)
  return video
}

test('a stretch plays with a shorter film beside it; both rest on their last pictures', async () => {
  const ends: number[] = []
  const films = new FilmsInStep(() => ends.push(films.time))
  const [scene, beside] = [film(), film()]
  films.attach(scene, { start: 2, length: 1.2 })
  films.attach(beside, { length: 0.6, isBeside: true })
  films.seek(0.4)
  const places = () => [scene, beside].map(({ seeking, currentTime }) => !seeking && currentTime.toFixed(1))
  await expect.poll(places).toEqual(['2.4', '0.4'])
  films.play()
  await expect.poll(() => ends).toEqual([1.2])
  await expect.poll(places).toEqual(['3.2', '0.6'])
  // The place rounds to 3.2, but the film rests at 2 + 1.2 - 0.02 = 3.18, still inside its
  // stretch.
  expect(scene.currentTime).toBeLessThan(3.2)
  expect([scene.paused, beside.paused, films.isPlaying]).toEqual([true, true, false])
  films.play()
  expect(films.time).toBe(0)
  films.pause()
})

test('a film plays beside a stretch that begins behind the end of its file', async () => {
  const ends: number[] = []
  const films = new FilmsInStep(() => ends.push(films.time))
  const [scene, beside] = [film(), film()]
  films.attach(scene, { start: 9, length: 0.6 })
  films.attach(beside, { isBeside: true })
  // Second 9 lies behind the 8 of the file, so the seek lands on its end. An ended film doesn't
  // count as starved, and the given length of 0.6 keeps the clock going.
  await expect.poll(() => scene.ended).toBe(true)
  films.play()
  await expect.poll(() => ends).toEqual([0.6])
  await expect.poll(() => beside.currentTime).toBeCloseTo(0.6, 1)
})

test('films come and go while others play, and one that can not be opened holds up nobody', async () => {
  const films = new FilmsInStep()
  const letSceneGo = films.attach(film())
  films.play()
  await expect.poll(() => films.time).toBeGreaterThan(0.5)
  const late = film()
  const letLateGo = films.attach(late, { isBeside: true })
  await expect.poll(() => Math.abs(late.currentTime - films.time)).toBeLessThan(0.1)
  // On a slow machine it may be over by now.
  films.play()
  letLateGo()
  expect([late.paused, films.isPlaying]).toEqual([true, true])

  const broken = film('data:video/mp4,')
  films.attach(broken)
  await expect.poll(() => broken.error).not.toBeNull()
  films.seek(0)
  films.play()
  await expect.poll(() => films.time).toBeGreaterThan(0)
  expect(films.hasFailed).toBe(false)
  // Only the broken film is left now, and it doesn't count as leading: playback stops and
  // hasFailed turns true.
  letSceneGo()
  expect([films.isPlaying, films.hasFailed]).toEqual([false, true])
})
