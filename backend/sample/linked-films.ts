// No link is followed here: films that lie ready stand for the videos behind links.
import { copyFile } from 'node:fs/promises'
import type { Service } from '../base/service'
import type { Heard } from '../remix/recognition'
import { sampleFile } from './files'
import { INSPIRATIONS, inspirationFile, inspirationNamed } from './inspirations'
import { SPOKEN_FILMS } from './spoken-films'

/** A video this much longer or shorter is another one. */
const LENGTH_TOLERANCE_MS = 1000

interface LinkedFilm {
  title: string
  lines: Heard[]
  film: string
  cover: string
}

function filmNamed(name: string): LinkedFilm | undefined {
  const spoken = SPOKEN_FILMS[Number(name) - 1]
  if (spoken) return { ...spoken, film: sampleFile(`films/${name}.mp4`), cover: sampleFile(`${spoken.cover}.webp`) }
  const silent = Object.hasOwn(INSPIRATIONS, name) ? INSPIRATIONS[name] : undefined
  return silent && { ...silent, film: inspirationFile(name, 'mp4'), cover: inspirationFile(name, 'webp') }
}

export function openFilms({ objects }: Service): void {
  const share = (folder: string, part: 'film' | 'cover') =>
    objects.share(folder, async (name, target) => {
      const film = filmNamed(name)
      if (film) await copyFile(film[part], target)
    })
  share('films', 'film')
  share('film-covers', 'cover')
}

/** The sample behind its own link, else one of the films, the same one every time. */
export const filmFor = (url: string): string =>
  inspirationNamed(url) ??
  String(([...url].reduce((sum, char) => sum + (char.codePointAt(0) ?? 0), 0) % SPOKEN_FILMS.length) + 1)

export const filmTitle = (name: string): string | undefined => filmNamed(name)?.title

/** What is said in the film behind a link; nothing when the video is another one. */
export function saidBehind(url: string, durationMs: number): Heard[] | undefined {
  const lines = url ? filmNamed(filmFor(url))?.lines : undefined
  const isSame = Math.abs((lines?.at(-1)?.endMs ?? 0) - durationMs) < LENGTH_TOLERANCE_MS
  return isSame ? lines : undefined
}
