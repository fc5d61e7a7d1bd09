/*
 * Makes films out of still pictures and spoken lines. `shoot` has the script spoken first, because
 * the length of each recording decides the length of its shot; it then renders silent shots and
 * joins them with the speech in a last run. The shots share rate, size and codec settings, which
 * lets that run copy the video without encoding it again. `film` and `withSound` also serve on
 * their own, for a single shot and its sound.
 */
import { mkdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { type Programs, projectFolder } from './programs'
import { type Speaker, speak } from './speech'

export const frameFile = (frame: string) => path.join(projectFolder, 'backend/sample', `${frame}.webp`)

/** How the camera moves over a still picture: from one place to another, each with a zoom. */
interface View {
  x: number
  y: number
  zoom: number
}
/**
 * x and y are the centre of the visible window as shares of the picture, and the window is 1/zoom
 * wide. A centre therefore has to stay 0.5/zoom away from the edges: at zoom 1.16 that is 0.431,
 * which 0.44 and 0.56 both respect.
 */
const MOVES = {
  closer: [
    { x: 0.5, y: 0.5, zoom: 1.02 },
    { x: 0.5, y: 0.46, zoom: 1.2 },
  ],
  away: [
    { x: 0.5, y: 0.45, zoom: 1.22 },
    { x: 0.5, y: 0.5, zoom: 1.02 },
  ],
  right: [
    { x: 0.44, y: 0.5, zoom: 1.16 },
    { x: 0.56, y: 0.5, zoom: 1.16 },
  ],
  left: [
    { x: 0.56, y: 0.5, zoom: 1.16 },
    { x: 0.44, y: 0.5, zoom: 1.16 },
  ],
  up: [
    { x: 0.5, y: 0.57, zoom: 1.18 },
    { x: 0.5, y: 0.43, zoom: 1.18 },
  ],
} satisfies Record<string, [View, View]>
export type Move = keyof typeof MOVES

interface Shot {
  frame: string
  move: Move
  seconds: number
}

const RATE = 30
// The frames are small, so the camera moves over a smaller picture than the film has.
const DESK = '540:960'
const SCREEN = '720:1280'
const H264 = [
  '-c:v',
  'libx264',
  '-preset',
  'veryfast',
  '-crf',
  '22',
  '-g',
  String(RATE),
  '-threads',
  '2',
  '-pix_fmt',
  'yuv420p',
]

/** `perspective` moves by fractions of a pixel, where a moving crop would tremble. */
function camera(move: Move, frames: number): string {
  const [from, to] = MOVES[move]
  // An expression that ffmpeg evaluates for each frame, `on` being the frame's number. For
  // `closer` over 60 frames the zoom is (1.02+0.1800*on/60), which is 1.11 at frame 30.
  const between = (key: keyof View) => `(${from[key]}+${(to[key] - from[key]).toFixed(4)}*on/${frames})`
  const edge = (side: 'W' | 'H', sign: '-' | '+') =>
    `${side}*(${between(side === 'W' ? 'x' : 'y')}${sign}0.5/${between('zoom')})`
  // Top left, top right, bottom left, bottom right: the order in which `perspective` numbers its
  // corners.
  const corners = [
    ['-', '-'],
    ['+', '-'],
    ['-', '+'],
    ['+', '+'],
  ] as const
  const places = corners.map(([x, y], index) => `x${index}='${edge('W', x)}':y${index}='${edge('H', y)}'`)
  return `perspective=${places.join(':')}:eval=frame:interpolation=linear`
}

/** A moving picture without sound. */
export async function film(programs: Programs, { frame, move, seconds }: Shot, target: string): Promise<void> {
  const frames = Math.round(seconds * RATE)
  // `loop` repeats the one picture and `setpts` gives each copy its own time. The repeats come on
  // top of the first picture, so `-frames:v` cuts the result to the exact count.
  const filter = [
    `format=yuv420p,scale=${DESK}:flags=lanczos,unsharp=7:7:0.8`,
    `loop=${frames}:1,setpts=N/${RATE}/TB`,
    camera(move, frames),
    `scale=${SCREEN}:flags=bilinear`,
  ].join(',')
  const output = ['-r', String(RATE), '-frames:v', String(frames), ...H264, '-movflags', '+faststart', target]
  await programs.ffmpeg(['-i', frameFile(frame), '-vf', filter, ...output])
}

/** Lays sound under a film that has none. */
export const withSound = (programs: Programs, picture: string, sound: string, target: string) =>
  programs.ffmpeg([
    ...['-i', picture, '-i', sound, '-map', '0:v', '-map', '1:a', '-c:v', 'copy', '-c:a', 'aac', '-b:a', '128k'],
    ...['-shortest', '-movflags', '+faststart', target],
  ])

export interface Script {
  title: string
  speaker: Speaker
  lines: { frame: string; move: Move; text: string; scene: string }[]
}
export interface SpokenLine {
  text: string
  scene: string
  startMs: number
  endMs: number
}

const PAUSE_SECONDS = 0.35

/** Films a script: a shot for each line, as long as the line takes to speak. The work folder keeps nothing. */
export async function shoot(programs: Programs, script: Script, target: string): Promise<SpokenLine[]> {
  const work = `${target}.work`
  await mkdir(work, { recursive: true })
  const file = (name: string) => path.join(work, name)
  try {
    const speaker = script.speaker
    await speak(
      programs,
      script.lines.map(({ text }, index) => ({ text, speaker, target: file(`${index}.mp3`) })),
    )
    const spoken: SpokenLine[] = []
    const shots: Promise<void>[] = []
    let startMs = 0
    for (const [index, { frame, move, text, scene }] of script.lines.entries()) {
      const length = (await programs.duration(file(`${index}.mp3`))) + PAUSE_SECONDS
      // Rounded up to whole frames, so that the times in `spoken` match the pictures. A line of 2
      // s becomes 2.35 s with its pause, thus 70.5 and then 71 frames, or 2367 ms.
      const seconds = Math.ceil(length * RATE) / RATE
      const endMs = startMs + Math.round(seconds * 1000)
      spoken.push({ text, scene, startMs, endMs })
      shots.push(film(programs, { frame, move, seconds }, file(`${index}.mp4`)))
      startMs = endMs
    }
    await Promise.all(shots)

    // The concat list may use bare names, since ffmpeg resolves them from the list's own folder.
    await writeFile(file('list.txt'), spoken.map((_, index) => `file '${index}.mp4'\n`).join(''))
    const padded = spoken.map(
      (line, index) => `[${index + 1}:a]apad,atrim=0:${(line.endMs - line.startMs) / 1000}[a${index}]`,
    )
    const joined = `${spoken.map((_, index) => `[a${index}]`).join('')}concat=n=${spoken.length}:v=0:a=1[sound]`
    await programs.ffmpeg([
      ...['-f', 'concat', '-i', file('list.txt'), ...spoken.flatMap((_, index) => ['-i', file(`${index}.mp3`)])],
      ...['-filter_complex', [...padded, joined].join(';'), '-map', '0:v', '-map', '[sound]'],
      ...['-c:v', 'copy', '-c:a', 'aac', '-b:a', '128k', '-movflags', '+faststart', target],
    ])
    return spoken
  } finally {
    await rm(work, { recursive: true, force: true })
  }
}
