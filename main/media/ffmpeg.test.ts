import { chmodSync, mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { MemoryDesktop } from '../../platform/memory'
import { freshDesktop } from '../testing/test-clips'
import {
  ffmpegPlatformFolder,
  isForbiddenSystemPath,
  isProjectBundledPath,
  isSpawnableBinary,
  resolveFfmpegExecutable,
  resolveFfprobeExecutable,
} from './ffmpeg-path'
import {
  describeSpawnError,
  ffmpegStderrHasIssues,
  formatFfmpegStderrForLog,
  summarizeFfmpegFailure,
} from './ffmpeg-stderr'
import { runFfmpegBuffered, runFfprobe } from './run-ffmpeg'

const MIB = 1024 * 1024
let desktop: MemoryDesktop
let programs: string

beforeEach(() => {
  const { folders } = freshDesktop()
  programs = path.join(folders.userData, 'ffmpeg', ffmpegPlatformFolder())
  mkdirSync(programs, { recursive: true })
  desktop = freshDesktop({ packaged: true, folders: { resources: folders.userData } })
})
afterEach(() => vi.unstubAllEnvs())

/** A program of the test's own, large enough to pass for a real one. */
function standIn(name: string, script: string): string {
  const file = path.join(programs, name)
  writeFileSync(file, `#!/bin/sh\n${script}\nexit $?\n${'#'.repeat(MIB)}`)
  return file
}

describe('finding the programs', () => {
  const windows = {
    platform: 'win32',
    arch: 'arm64',
    env: { USERPROFILE: 'C:\\Users\\Wang', LOCALAPPDATA: 'C:\\Local' },
  }
  const mac = { platform: 'darwin', arch: 'x64', env: {} }
  const linux = { platform: 'linux', arch: 'x64', env: {} }

  test.each([
    [windows, 'c:\\FFmpeg2\\bin\\ffmpeg.exe', true, false],
    [windows, 'C:\\Users\\wang\\scoop\\ffmpeg.exe', true, false],
    [windows, 'C:/Local/Microsoft/WinGet/ffmpeg/win32-x64/ffmpeg.exe', true, true],
    [windows, 'D:\\tools\\FFmpeg\\win32-x64\\ffmpeg.exe', false, true],
    [windows, 'D:\\tools\\bin\\ffmpeg.exe', false, false],
    [mac, '/opt/homebrew/bin/ffmpeg', true, false],
    [mac, '/Applications/N.app/Contents/Resources/ffmpeg/darwin-arm64/ffmpeg', false, true],
    [linux, '/usr/bin/../bin/ffmpeg', true, false],
    [linux, '/home/wang/resources/ffmpeg/linux-x64/ffmpeg', false, true],
  ])('$platform: %s', (host, file, forbidden, bundled) => {
    expect([isForbiddenSystemPath(file, host), isProjectBundledPath(file, host)]).toEqual([forbidden, bundled])
  })

  test('what passes for a program', () => {
    const check = (head: string, size: number) => {
      const file = path.join(programs, 'file')
      writeFileSync(file, Buffer.concat([Buffer.from(head, 'latin1')], size))
      return isSpawnableBinary(file)
    }
    expect(check('\x7fELF', 4096)).toBe(true)
    expect(check('MZ', 4095)).toBe(false)
    expect(check('\xca\xfe\xba\xbe', 4096)).toBe(true)
    expect(check('#!/bin/sh', MIB)).toBe(false)
    expect(check('#!/bin/sh', MIB + 1)).toBe(true)
    expect(check('version https://git-lfs.github.com/spec/v1\n', 2 * MIB)).toBe(false)
    expect(isSpawnableBinary(programs)).toBe(false)
  })

  test('the own copy is made executable and named once; a missing one is explained', () => {
    const info = vi.spyOn(console, 'info').mockReturnValue()
    const file = standIn('ffprobe', '')
    chmodSync(file, 0o644)
    expect([resolveFfprobeExecutable(), resolveFfprobeExecutable()]).toEqual([file, file])
    expect(info.mock.calls).toEqual([[`[ffmpeg-path] using bundled ffprobe: ${file}`]])
    expect(statSync(file).mode & 0o777).toBe(0o755)
    rmSync(file)
    expect(resolveFfprobeExecutable).toThrow(`项目内 ffprobe 资源缺失或不可执行：${file}。`)
  })

  test('an override must be a good program of this application; the own copy does not stand in', () => {
    standIn('ffmpeg', '')
    const elsewhere = path.join(desktop.folders.userData, 'ffmpeg')
    writeFileSync(elsewhere, Buffer.alloc(MIB + 1))
    const refusals = {
      [path.join(programs, 'none')]: 'QUORIX_FFMPEG_PATH 指向的文件不可用（不存在、过小或未下载完整）：',
      [elsewhere]: 'QUORIX_FFMPEG_PATH 必须指向项目内 ffmpeg 资源（含 resources/ffmpeg/',
      '/usr/bin/ffmpeg': '禁止使用本机 ffmpeg（/usr/bin/ffmpeg）。',
    }
    for (const [file, text] of Object.entries(refusals)) {
      vi.stubEnv('QUORIX_FFMPEG_PATH', file)
      expect(resolveFfmpegExecutable).toThrow(text)
    }
  })
})

describe('short runs', () => {
  beforeEach(() => void vi.spyOn(console, 'info').mockReturnValue())

  test('answers everything printed, characters cut in two included', async () => {
    standIn('ffmpeg', `printf '\\344\\270'; sleep 0.05; printf '\\255 %s' "$2"; echo 'Warning: old' >&2`)
    standIn('ffprobe', `for n in 1 2 3 4 5 6; do echo "line $n" >&2; done; exit 3`)
    expect(await runFfmpegBuffered(['-i', "a 'b' $c"])).toEqual({ stdout: "中 a 'b' $c", stderr: 'Warning: old\n' })
    await expect(runFfprobe([])).rejects.toThrow(/^ffprobe 退出码 3：line 2 \| line 3 \| line 4 \| line 5 \| line 6$/)
  })

  test('a program that can not start', async () => {
    const file = standIn('ffmpeg', '')
    await expect(runFfmpegBuffered(['x'.repeat(200_000)])).rejects.toThrow(`ffmpeg 无法启动（${file}）：spawn E2BIG。`)
    writeFileSync(file, `#!/no/such/shell\n${'#'.repeat(MIB)}`)
    await expect(runFfmpegBuffered([])).rejects.toThrow(/ENOENT。项目内二进制缺失或未下载完整，/)
    expect(desktop.sent).toEqual([])
  })
})

describe('standard error', () => {
  const banner = 'ffmpeg version 7\r\n  Stream #0:0: unknown codec\nframe=  10 fps=0.0\n'
  const cause = '[libx264] Invalid argument for width'

  test.each([
    ['', 1, 'FFmpeg 合成失败（退出码 1）'],
    [`${banner}Conversion failed!`, null, '合成被系统中断，可能是内存不足，请关闭其他程序后重试'],
    [`${banner}${cause}\nError initializing output stream 0:0\nConversion failed!`, 1, `FFmpeg 合成失败：${cause}`],
    ['Error one\nError two\n  Error three\nplain', 1, 'FFmpeg 合成失败：Error two；Error three'],
    ['Terminating thread with error 1\nplain', 1, 'FFmpeg 合成失败：Terminating thread with error 1'],
    ['just\nwords\nhere', 1, 'FFmpeg 合成失败：words；here'],
    [`Error ${'x'.repeat(300)}`, 1, `FFmpeg 合成失败：Error ${'x'.repeat(174)}…`],
  ])('summary %#', (stderr, code, text) => expect(summarizeFfmpegFailure(stderr, code)).toBe(text))

  test('what the log keeps', () => {
    expect(ffmpegStderrHasIssues(banner)).toBe(false)
    expect(ffmpegStderrHasIssues(`${banner}deprecated pixel format used`)).toBe(true)
    const lines = Array.from({ length: 31 }, (_, i) => `line ${i}`)
    expect(formatFfmpegStderrForLog(lines.join('\n'))).toBe(lines.slice(1).join('\n'))
    expect(formatFfmpegStderrForLog(lines.map(() => 'y'.repeat(200)).join('\n'))).toHaveLength(4001)
  })

  test('start failures in plain words', () => {
    const failure = (code: string) => Object.assign(new Error('spawn'), { code })
    expect(describeSpawnError(failure('ENOSPC')).message).toBe('磁盘空间不足，请清理磁盘后重试')
    expect(describeSpawnError(failure('E2BIG')).message).toContain('合成指令过长')
    const strange = failure('EIO')
    expect(describeSpawnError(strange)).toBe(strange)
  })
})
