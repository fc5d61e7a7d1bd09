import type { Programs } from './programs'

const SHORT_SIDE: Record<string, number> = { '480P': 480, '720P': 720, '1080P': 1080 }
const even = (length: number) => Math.round(length / 2) * 2

interface ReplicaPlan {
  segments: string[]
  /** Shown one after the other in a corner, where a real model would put them into the scene. */
  pictures: string[]
  /** "9:16" and the like; anything else keeps the source's own. */
  ratio: string
  resolution: string
  seconds: number
  sound?: string
}

/** A new film from the source's segments, in the asked shape, with the user's own pictures in it. */
export async function replicate(programs: Programs, plan: ReplicaPlan, target: string): Promise<void> {
  const { segments, pictures, ratio, resolution, seconds, sound } = plan
  const source = await programs.size(segments[0] ?? '')
  const [across = source.width, down = source.height] = /^(\d+):(\d+)$/.exec(ratio)?.slice(1).map(Number) ?? []
  const scale = (SHORT_SIDE[resolution] ?? 480) / Math.min(across, down)
  const [width, height] = [even(across * scale), even(down * scale)]

  const fill = `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height},setsar=1,fps=30,format=yuv420p`
  const joined = segments.map((_, index) => `[${index}:v]${fill}[v${index}]`)
  const inOrder = segments.map((_, index) => `[v${index}]`).join('')
  const graph = [...joined, `${inOrder}concat=n=${segments.length}:v=1:a=0,eq=saturation=1.12:contrast=1.04[film0]`]
  const card = even(Math.min(width, height) * 0.36)
  for (const [index] of pictures.entries()) {
    const [from, to] = [index, index + 1].map((place) => ((place * seconds) / pictures.length).toFixed(2))
    const input = segments.length + index
    graph.push(
      `[${input}:v]scale=${card}:-2,pad=iw+12:ih+12:6:6:white[card${index}]`,
      `[film${index}][card${index}]overlay=W-w-${card / 8}:H-h-${card / 3}:enable='between(t,${from},${to})'[film${index + 1}]`,
    )
  }
  const inputs = [...segments, ...pictures, ...(sound ? [sound] : [])].flatMap((file) => ['-i', file])
  const soundTrack = sound ? ['-map', `${segments.length + pictures.length}:a`, '-c:a', 'aac', '-b:a', '128k'] : []
  await programs.ffmpeg([
    ...[...inputs, '-filter_complex', graph.join(';'), '-map', `[film${pictures.length}]`, ...soundTrack],
    ...['-t', String(seconds), '-c:v', 'libx264', '-preset', 'veryfast', '-crf', '22', '-g', '30'],
    ...['-movflags', '+faststart', target],
  ])
}

/** The sound of files one after the other; false when one of them has none. */
export async function joinSound(programs: Programs, files: string[], target: string): Promise<boolean> {
  const graph = `${files.map((_, index) => `[${index}:a]`).join('')}concat=n=${files.length}:v=0:a=1[sound]`
  const inputs = files.flatMap((file) => ['-i', file])
  const output = ['-filter_complex', graph, '-map', '[sound]', '-b:a', '160k', target]
  return programs.ffmpeg([...inputs, ...output]).then(
    () => true,
    () => false,
  )
}

/** Voices lie in the middle frequencies; a rough cut, but each half is recognisably what it is named. */
export const splitSound = (programs: Programs, sound: string, vocal: string, accompaniment: string) =>
  programs.ffmpeg([
    ...['-i', sound, '-map', '0:a', '-af', 'highpass=f=180,lowpass=f=4200', vocal],
    ...['-map', '0:a', '-af', 'bandreject=f=900:width_type=o:w=3.5', accompaniment],
  ])
