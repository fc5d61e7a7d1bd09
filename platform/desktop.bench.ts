import { spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { createDesktop } from './browser-desktop'
import { TEST_WINDOW } from './testing/bare-desktop'
import { makeBigFilm } from './testing/big-film'
import { serveFolder } from './testing/media'
import { serveSite } from './testing/web-server'
import type { BrowserWindow } from './window/main-window'

const MB = 1024 * 1024
const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN

/** Opens an empty page whose `quorix-easy` addresses are the folder's files; everything is gone afterwards. */
async function inWindow<T>(work: (window: BrowserWindow, folder: string) => Promise<T>): Promise<T> {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-bench-'))
  mkdirSync(path.join(folder, 'pages'))
  writeFileSync(path.join(folder, 'pages/index.html'), '<!doctype html><title>Bench</title>')
  Object.assign(process.env, { QUORIX_DATA_DIR: folder, QUORIX_HEADLESS: '1' })
  const desktop = createDesktop({ version: '1', pages: path.join(folder, 'pages'), exit: () => undefined })
  await desktop.claimSingleInstance(() => undefined)
  desktop.serveScheme('quorix-easy', serveFolder(folder))
  desktop.channels.handle('cloud:stats', (_page, value) => value)
  const window = (await desktop.openMainWindow(TEST_WINDOW)) as BrowserWindow
  try {
    await new Promise<void>((resolve) => window.onFirstLoad(resolve))
    return await work(window, folder)
  } finally {
    window.close()
    await window.closed
    desktop.quit()
    rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
  }
}

/** Median time of `cloud.stats(value)`, whose handler gives the value back. */
const bridgeTime = (value: string, times: number) =>
  inWindow((window) =>
    window.session
      .evaluate<number[]>(`(async () => {
        const value = ${value}
        const times = []
        for (let call = 0; call < ${times}; call++) {
          const start = performance.now()
          await cloud.stats(value)
          times.push(performance.now() - start)
        }
        return times
      })()`)
      .then(median),
  )

const OPEN_FILM = `const video = Object.assign(document.createElement('video'), { muted: true })
  video.src = await cloud.stats('quorix-easy://asset/film.mp4')
  await new Promise((resolve, reject) => Object.assign(video, { onloadeddata: resolve, onerror: () => reject(video.error) }))
  const seek = (part) => new Promise((resolve) => {
    video.onseeked = resolve
    video.currentTime = video.duration * part
  })`

const seekTime = () =>
  inWindow(async (window, folder) => {
    makeBigFilm(folder, 200)
    const times = await window.session.evaluate<number[]>(`(async () => {
      ${OPEN_FILM}
      const times = []
      for (let step = 0; step < 40; step++) {
        const start = performance.now()
        await seek(((step * 17) % 40) / 40)
        times.push(performance.now() - start)
      }
      return times
    })()`)
    return median(times)
  })

/** How much this process, which serves the film, grows. */
const playingGrowth = () =>
  inWindow(async (window, folder) => {
    const film = makeBigFilm(folder, 3000)
    if (statSync(film).size < 2.9e9) throw new Error('The film is too small')
    const before = process.memoryUsage.rss()
    let most = before
    const watch = setInterval(() => {
      most = Math.max(most, process.memoryUsage.rss())
    }, 50)
    await window.session.evaluate(`(async () => {
      ${OPEN_FILM}
      video.playbackRate = 4
      await video.play()
      for (let step = 0; step < 12; step++) {
        await seek(step / 12)
        await new Promise((resolve) => setTimeout(resolve, 500))
      }
    })()`)
    clearInterval(watch)
    return (most - before) / MB
  })

/** The built pages, which tell when they have run and the main process has answered them. */
async function servePages(onReady: () => void) {
  const pages = path.resolve('dist/pages')
  const report = `<script type="module">await window.api.toggleMaximize().then(() => fetch('/ready'))</script>`
  return serveSite(({ url = '/' }, response) => {
    if (url === '/ready') onReady()
    const { pathname } = new URL(url, 'http://pages')
    const file = path.join(pages, pathname === '/' ? 'index.html' : pathname)
    if (!statSync(file, { throwIfNoEntry: false })?.isFile()) return void response.writeHead(404).end()
    const script = file.endsWith('.js')
    response.setHeader('content-type', script ? 'text/javascript' : file.endsWith('.css') ? 'text/css' : 'text/html')
    const content = readFileSync(file)
    response.end(file.endsWith('.html') ? `${content}${report}` : content)
  })
}

/** From the start of the main process to a page that has reached it, when it has run before. */
async function startTime(): Promise<number> {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-bench-'))
  let ready = () => {}
  const site = await servePages(() => ready())
  const env = {
    ...process.env,
    QUORIX_DATA_DIR: folder,
    QUORIX_HEADLESS: '1',
    QUORIX_PAGE_URL: `http://127.0.0.1:${site.port}/`,
    QUORIX_SERVER_URL: `http://127.0.0.1:${site.port}`,
  }
  const times: number[] = []
  try {
    for (let run = 0; run < 6; run++) {
      const start = performance.now()
      const child = spawn(process.execPath, ['dist/node/main.js'], { env, stdio: 'ignore' })
      const ended = new Promise((resolve) => child.once('exit', resolve))
      await Promise.race([
        new Promise<void>((resolve) => {
          ready = resolve
        }),
        ended.then((code) => {
          throw new Error(`The main process ended with code ${code}`)
        }),
      ])
      times.push(performance.now() - start)
      child.kill()
      await ended
    }
  } finally {
    site.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
  }
  return median(times.slice(1))
}

export const measures = [
  { name: 'start-ms', unit: 'ms', run: startTime },
  { name: 'bridge-call-ms', unit: 'ms', run: () => bridgeTime('{ id: 1 }', 1000) },
  { name: 'bridge-5mb-ms', unit: 'ms', run: () => bridgeTime('new Uint8Array(5e6)', 15) },
  { name: 'seek-ms', unit: 'ms', run: seekTime },
  { name: 'play-3gb-mb', unit: 'MB', run: playingGrowth },
]
