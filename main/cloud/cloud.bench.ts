import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { copyFile, mkdir, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { type Backend, startBackend } from '../../backend/server'
import { postJson, requestJson } from '../core/backend-client'
import { putLocalFile } from '../core/presigned-put'
import { runFfmpegBuffered } from '../media/run-ffmpeg'
import { DRIVE_API } from './paths'
import { inPool } from './pool'
import { openSession } from './test-session'
import { uploadLocalFiles } from './upload/upload-files'

const LINE_BYTES_PER_SECOND = 50_000_000 / 8
const CLIPS = 50
const FILM_LOOPS = 20

interface Bench {
  backend: Backend
  folder: string
}

async function withBackend<T>(work: (bench: Bench) => Promise<T>): Promise<T> {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-bench-'))
  const backend = await startBackend({ folder: path.join(folder, 'backend') })
  const desktop = await openSession(backend)
  try {
    return await work({ backend, folder })
  } finally {
    await backend.stop()
    for (const place of [folder, desktop.folders.userData]) rmSync(place, { recursive: true, force: true })
  }
}

async function makeClip(file: string, seconds: number, megabits: number): Promise<void> {
  const picture = ['-f', 'lavfi', '-i', `testsrc2=s=1080x1920:d=${seconds}:r=30,noise=alls=12:allf=t`]
  const sound = ['-f', 'lavfi', '-i', `sine=d=${seconds}`]
  const rate = ['-b:v', `${megabits}M`, '-maxrate', `${megabits}M`, '-bufsize', `${megabits}M`]
  const encode = ['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p', ...rate, '-c:a', 'aac']
  await runFfmpegBuffered(['-y', '-v', 'error', ...picture, ...sound, ...encode, file])
}

const seconds = async (work: () => Promise<unknown>) => {
  const started = performance.now()
  await work()
  return (performance.now() - started) / 1000
}

/** Time of an upload over the time of nothing but its bytes. */
async function uploadRatio({ backend, folder }: Bench, files: string[]): Promise<number> {
  backend.limitBandwidth(LINE_BYTES_PER_SECOND)
  const upload = await seconds(async () => {
    const request = {
      uploadType: 1 as const,
      parentId: 0,
      files: files.map((file) => ({ path: file, name: path.basename(file) })),
    }
    const { errors } = await uploadLocalFiles(request)
    if (errors.length) throw new Error(errors.join('\n'))
  })
  const stored = path.join(folder, 'backend/objects')
  const sent = readdirSync(stored, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(mp4|webp)$/.test(name))
    .map((name) => path.join(stored, name))
  const plain = await seconds(async () => {
    const ask = { uploadType: 1, files: sent.map((file) => ({ ext: path.extname(file).slice(1), use: 'file' })) }
    const { files: places } = await postJson<{ files: { uploadUrl: string }[] }>(DRIVE_API.uploadCredential, ask)
    await inPool(sent, 4, (file, index) => putLocalFile(places[index]?.uploadUrl ?? '', 'PUT', file))
  })
  console.error(upload, plain, sent.length)
  return upload / plain
}

export const measures = [
  {
    name: 'upload-small-ratio',
    unit: 'x',
    run: () =>
      withBackend(async (bench) => {
        const clip = path.join(bench.folder, 'clip.mp4')
        await makeClip(clip, 3, 6)
        const files = Array.from({ length: CLIPS }, (_, index) => path.join(bench.folder, `片段 ${index + 1}.mp4`))
        await Promise.all(files.map((file) => copyFile(clip, file)))
        return uploadRatio(bench, files)
      }),
  },
  {
    name: 'upload-large-ratio',
    unit: 'x',
    run: () =>
      withBackend(async (bench) => {
        const part = path.join(bench.folder, 'part.mp4')
        const film = path.join(bench.folder, 'film.mp4')
        await makeClip(part, 5, 16)
        await runFfmpegBuffered(['-v', 'error', '-stream_loop', String(FILM_LOOPS - 1), '-i', part, '-c', 'copy', film])
        return uploadRatio(bench, [film])
      }),
  },
]
