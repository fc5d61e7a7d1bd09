import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryDesktop } from '../../../platform/memory'
import { RENDER_PROFILES } from './profiles'
import type { RunOptions } from './run-render'

// Stands in for an FFmpeg with a hardware encoder: it notes its arguments and ends as it is told.
const STAND_IN = `#!/bin/sh
here=$(dirname "$0")
echo "$*" >> "$here/calls"
case "$*" in
  *-encoders*) echo " V....D h264_videotoolbox  an encoder"; exit 0;;
  *-filter_complex_script*) echo "Unrecognized option 'filter_complex_script'." >&2
    echo "Error splitting the argument list: Option not found" >&2; exit 1;;
  *"-f null -") kind=check;;
  *h264_videotoolbox*) kind=hardware;;
  *) kind=software;;
esac
[ -f "$here/hang" ] && { echo frame=7 >&2; exec sleep 60; }
[ -f "$here/lost" ] && { echo 'Error writing trailer of film.mp4: No space left on device' >&2; exit 0; }
[ -f "$here/$kind" ] || exit 0
cat "$here/$kind" >&2
exit 1
`
const folder = mkdtempSync(path.join(tmpdir(), 'quorix-stand-in-'))
const programs = path.join(folder, 'ffmpeg', 'darwin-arm64')
const { platform, arch } = process
afterAll(() => rmSync(folder, { recursive: true, force: true }))

/** Each test is a fresh start of the application, on a machine whose hardware encoder has one name. */
beforeEach(async () => {
  vi.resetModules()
  Object.defineProperty(process, 'platform', { value: 'darwin' })
  Object.defineProperty(process, 'arch', { value: 'arm64' })
  rmSync(programs, { recursive: true, force: true })
  await mkdir(programs, { recursive: true })
  const program = path.join(programs, 'ffmpeg')
  writeFileSync(program, STAND_IN + '\n'.repeat(1024 * 1024), { mode: 0o755 })
  vi.stubEnv('QUORIX_FFMPEG_PATH', program)
  vi.spyOn(console, 'warn').mockReturnValue()
  const { installDesktop } = await import('../../core/desktop')
  installDesktop(new MemoryDesktop({ folders: { userData: folder } }))
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  Object.defineProperty(process, 'platform', { value: platform })
  Object.defineProperty(process, 'arch', { value: arch })
})

const fail = (kind: 'check' | 'hardware' | 'software' | 'hang' | 'lost', words = '') =>
  writeFileSync(path.join(programs, kind), words)

async function run(args: readonly string[], options?: RunOptions) {
  const { runFfmpeg } = await import('./run-render')
  return runFfmpeg([...args, 'film.mp4'], options)
}
async function encode(work: (args: readonly string[]) => Promise<unknown> = run) {
  const { encodeWithBest } = await import('./encode')
  return encodeWithBest(RENDER_PROFILES.export, work)
}

/** What was started since the last look. */
function calls(): string[] {
  const log = path.join(programs, 'calls')
  const lines = readFileSync(log, 'utf8').trim().split('\n')
  writeFileSync(log, '')
  return lines.map((line) => {
    if (line.includes('-encoders')) return 'list'
    if (line.endsWith('-f null -')) return 'check'
    return line.includes('h264_videotoolbox') ? 'hardware' : 'software'
  })
}

test('hardware that works is checked once', async () => {
  expect([await encode(), calls()]).toEqual(['nvenc', ['list', 'check', 'hardware']])
  expect([await encode(), calls()]).toEqual(['nvenc', ['hardware']])
})

test.each([
  ['check', 'Cannot create compression session', ['list', 'check', 'software']],
  ['hardware', 'Error while opening encoder for output stream', ['list', 'check', 'hardware', 'software']],
  ['hardware', '[h264_videotoolbox @ 0x1] gave up', ['list', 'check', 'hardware', 'software']],
] as const)('hardware that fails its %s is given up: %s', async (kind, words, started) => {
  fail(kind, words)
  expect([await encode(), calls()]).toEqual(['software', started])
  expect([await encode(), calls()]).toEqual(['software', ['software']])
})

test('a fault of the film is no fault of the hardware', async () => {
  fail('hardware', '[h264_videotoolbox @ 0x1] x\n[Parsed_scale_1 @ 0x2] Invalid size')
  await expect(encode()).rejects.toThrow('Invalid size')
  expect(calls()).toEqual(['list', 'check', 'hardware'])
  fail('hardware', 'No space left on device')
  await expect(encode()).rejects.toThrow('No space left on device')
  expect(calls()).toEqual(['hardware'])
})

test('when the processor fails too, the message says what was tried', async () => {
  fail('hardware', 'no capable devices found')
  fail('software', 'Invalid data found')
  await expect(encode()).rejects.toThrow('已从 h264_videotoolbox 自动降级到 CPU 编码，仍然失败')
})

test('a way of handing over the graph that FFmpeg does not know says nothing about encoders', async () => {
  const { withGraphArgs } = await import('./graph-option')
  const forms: string[][] = []
  const film = () =>
    encode((encoderArgs) =>
      withGraphArgs('graph.txt', 'null', (graphArgs) => {
        forms.push(graphArgs)
        return run([...graphArgs, ...encoderArgs])
      }),
    )
  expect([await film(), await film()]).toEqual(['nvenc', 'nvenc'])
  expect(forms.map(([option]) => option)).toEqual(['-filter_complex_script', '-/filter_complex', '-/filter_complex'])
})

test('a run that gets no further, is not wanted any more or lost its last output has failed', async () => {
  fail('lost')
  await expect(run([])).rejects.toThrow('No space left on device')
  fail('hang')
  await expect(run([], { standstillMs: 300 })).rejects.toThrow('FFmpeg 合成停滞')
  const stop = new AbortController()
  const frames: number[] = []
  const onFrames = (count: number) => {
    frames.push(count)
    stop.abort()
  }
  await expect(run([], { signal: stop.signal, onFrames })).rejects.toThrow('已取消')
  expect(frames).toEqual([7])
})
