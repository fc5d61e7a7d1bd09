import { chmodSync, existsSync, mkdirSync, readdirSync, readFileSync, utimesSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import type { LogLine } from '../../common/records/core'
import type { MemoryDesktop } from '../../platform/memory'
import { makeFilm } from '../../platform/testing/media'
import { PATIENCE } from '../testing/test-application'
import { clipFolder, freshDesktop } from '../testing/test-clips'
import { formatCookieJar, parseCookieJar } from './cookie-jar'
import { ensureFreshDouyinCookie } from './douyin-cookies'
import { readSharePage } from './read-share-page'
import { parseShareLink } from './smart-parse'
import { openShareSite, type ShareSite } from './testing/share-site'
import { probeWithYtDlp } from './yt-dlp'

let desktop: MemoryDesktop
let site: ShareSite
let film: string
const environment = { ...process.env }
const programs = path.join(clipFolder, 'programs')
const ytDlpCalls = path.join(clipFolder, 'yt-dlp-calls')

beforeAll(async () => {
  desktop = freshDesktop()
  film = path.join(clipFolder, 'film.mp4')
  makeFilm(film)
  // Cookies and results go below the folder in which the application starts.
  vi.spyOn(process, 'cwd').mockReturnValue(desktop.folders.userData)
  site = await openShareSite(film)
  mkdirSync(programs)
})
afterEach(() => {
  process.env = { ...environment }
})
afterAll(() => {
  site.close()
  vi.restoreAllMocks()
})

/** Puts a program in the download program's place that notes its arguments and cookies. */
function installYtDlp(script: string): void {
  const file = path.join(programs, 'yt-dlp')
  const note = `printf '%s\\n' "$@" > '${ytDlpCalls.replaceAll("'", `'\\''`)}'`
  writeFileSync(file, `#!/bin/sh\n${note}\n${script}\n`)
  chmodSync(file, 0o755)
  process.env.PATH = `${programs}${path.delimiter}${environment.PATH}`
}

test('a short link leads to the shared video, with cookies of an anonymous visit', async () => {
  const phases: string[] = []
  const log: string[] = []
  const text = `8.99 复制打开抖音 ${site.douyin}/s/7300】。 看看`
  const { meta, pipeline } = await parseShareLink(text, {
    onProgress: ({ phase }) => phases.push(phase),
    onLog: (line) => log.push(line.text),
  })
  expect(meta).toEqual({
    ...{ platform: 'douyin', url: `${site.douyin}/s/7300`, title: '好物/分享 7300', author: '王明' },
    ...{ durationSec: 2, coverUrl: '' },
  })
  const { filePath, fileName } = pipeline.source
  expect(fileName).toMatch(/^好物_分享 7300-[0-9a-f]{8}\.mp4$/)
  expect(path.dirname(filePath)).toBe(path.join(desktop.folders.userData, 'downloads'))
  expect(readFileSync(filePath).equals(readFileSync(film))).toBe(true)
  expect(site.asked).toContain(`/media/7300.mp4 ${site.douyin}/`)
  expect([...new Set(phases)]).toEqual(['cookie', 'parse', 'download', 'done'])
  expect(log).toEqual([expect.stringMatching(/^正在自动刷新抖音 Cookie/), '抖音 Cookie 已刷新（16 个）'])
})

test('other pages tell of their video in other ways, or of none', async () => {
  const [kuaishou, player, nothing] = await Promise.allSettled([
    readSharePage(`${site.other}/short-video/3xabc`),
    readSharePage(`${site.douyin}/player/9`),
    readSharePage(`${site.douyin}/never`, { limitMs: 1500 }),
  ])
  expect(kuaishou).toMatchObject({
    value: { urls: [`${site.other}/media/3xabc.mp4`], title: '快手片', author: '李雷', durationSec: 3 },
  })
  expect(player).toMatchObject({ value: { urls: [`${site.douyin}/media/9.mp4`], title: '只有播放器' } })
  expect(nothing).toMatchObject({ reason: { message: '页面中没有找到视频' } })
})

test('the download program takes over, without a chance for links to act as options', async () => {
  const info = { title: '../../片', ext: 'mp4', uploader: 'U', url: `${site.other}/media/1.mp4` }
  installYtDlp(`echo '${JSON.stringify(info)}'`)
  const direct = await parseShareLink(`${site.other}/watch?v=--exec`)
  expect(readFileSync(ytDlpCalls, 'utf8').split('\n')).toEqual([
    ...['--ignore-config', '--no-playlist', '--dump-single-json', '--', `${site.other}/watch?v=--exec`, ''],
  ])
  expect(direct.meta).toMatchObject({ platform: 'localhost', title: '../../片', author: 'U' })
  expect(path.dirname(direct.pipeline.source.filePath)).toBe(path.join(desktop.folders.userData, 'downloads'))

  // The address in the first answer is refused, so that the program has to download by itself.
  installYtDlp(`case "$*" in
    *--dump*) echo '${JSON.stringify({ ...info, url: `${site.other}/media/gone.mp4` })}';;
    *) cp "${film}" video.mp4;; esac`)
  const { pipeline } = await parseShareLink(`${site.other}/watch`)
  expect(readFileSync(pipeline.source.filePath).equals(readFileSync(film))).toBe(true)
  expect(readdirSync(path.join(desktop.folders.userData, 'cloud-work'))).toEqual([])

  const cookieFile = path.join(clipFolder, 'own cookies.txt')
  writeFileSync(cookieFile, formatCookieJar([{ name: 'a', value: 'b', domain: '.x.test', path: '/' }]))
  installYtDlp('grep -q x.test cookies.txt && echo changed >> cookies.txt; echo {}')
  const job = { folder: desktop.folders.userData, cookieFile, signal: new AbortController().signal }
  await probeWithYtDlp(site.other, job)
  expect(readFileSync(path.join(job.folder, 'cookies.txt'), 'utf8')).toContain('changed')
  expect(readFileSync(cookieFile, 'utf8')).not.toContain('changed')
  installYtDlp('exec sleep 30')
  await expect(probeWithYtDlp(site.other, { ...job, limitMs: 100 })).rejects.toThrow()
})

test('a cancel ends the download program; what cannot be parsed says so', async () => {
  installYtDlp('exec sleep 30')
  let cancelled = false
  const parsing = parseShareLink(`${site.other}/slow`, { isCancelled: () => cancelled })
  await vi.waitUntil(() => existsSync(ytDlpCalls) && readFileSync(ytDlpCalls, 'utf8').includes('/slow'), PATIENCE)
  cancelled = true
  await expect(parsing).rejects.toThrow('已取消')

  process.env.PATH = ''
  await expect(parseShareLink(`${site.other}/watch`)).rejects.toThrow('视频解析失败：未安装 yt-dlp')
  await expect(parseShareLink(' ')).rejects.toThrow('请输入视频链接')
  await expect(parseShareLink('file:///etc/passwd')).rejects.toThrow('未识别到有效的视频链接')
})

test('cookie jars are kept while they are fresh, and survive a refresh that fails', async () => {
  const file = path.join(desktop.folders.userData, 'cookies', 'douyin.txt')
  const cookies = parseCookieJar(readFileSync(file, 'utf8'))
  expect(cookies).toHaveLength(16)
  expect(cookies[0]).toMatchObject({ domain: '127.0.0.1', path: '/', httpOnly: false })
  expect(await ensureFreshDouyinCookie()).toEqual({ file, refreshed: false, cookieCount: -1 })

  site.homeCookies = 3
  const old = (Date.now() - 3600_000) / 1000
  utimesSync(file, old, old)
  const log: string[] = []
  const refresh = { patienceMs: 300, onLog: ({ text }: LogLine) => void log.push(text) }
  const shared = await Promise.allSettled([ensureFreshDouyinCookie(refresh), ensureFreshDouyinCookie(refresh)])
  expect(shared.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(log.slice(1)).toEqual([1, 2].map((attempt) => `抖音 Cookie 刷新第 ${attempt} 次失败：只得到 3 个 Cookie`))
  expect(parseCookieJar(readFileSync(file, 'utf8'))).toHaveLength(16)

  // Where nothing can be written, a jar of the application's own takes their place.
  const own = path.join(desktop.folders.userData, 'cookies', 'douyin-auto.txt')
  writeFileSync(own, '')
  const unwritable = path.join(file, 'cookies', 'douyin.txt')
  expect(await ensureFreshDouyinCookie({ cookiesFile: unwritable })).toMatchObject({ file: own, refreshed: false })
})
