// No link is followed here: films made on this machine stand for the videos behind links.
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { Service } from '../base/service'
import type { Heard } from '../remix/recognition'
import { frameFile, shoot } from '../studio/films'
import { SCRIPTS } from '../studio/scripts'
import { INSPIRATIONS, inspirationFile, inspirationNamed } from './inspirations'

const scriptNamed = (name: string) => SCRIPTS[Number(name) - 1]
/** Beside the film, what is said in it and when. */
const talkFile = ({ objects }: Service, name: string) => path.join(objects.folder, 'shared/films', `${name}.json`)

export function openFilms(service: Service): void {
  const { objects, programs } = service
  objects.share('films', async (name, target) => {
    const script = scriptNamed(name)
    if (script) {
      const spoken = await shoot(programs, script, target)
      await mkdir(path.dirname(talkFile(service, name)), { recursive: true })
      await writeFile(talkFile(service, name), JSON.stringify(spoken))
    } else if (Object.hasOwn(INSPIRATIONS, name)) await copyFile(inspirationFile(name, 'mp4'), target)
  })
  objects.share('film-covers', async (name, target) => {
    const [line] = scriptNamed(name)?.lines ?? []
    if (line) await programs.ffmpeg(['-i', frameFile(line.frame), target])
    else if (Object.hasOwn(INSPIRATIONS, name)) await copyFile(inspirationFile(name, 'webp'), target)
  })
}

/** The sample behind its own link, else one of the films, the same one every time. */
export const filmFor = (url: string): string =>
  inspirationNamed(url) ??
  String(([...url].reduce((sum, char) => sum + (char.codePointAt(0) ?? 0), 0) % SCRIPTS.length) + 1)

export const filmTitle = (name: string): string | undefined => (scriptNamed(name) ?? INSPIRATIONS[name])?.title

/** What is said in the film behind a link; nothing for a film that was never made. */
export async function saidBehind(service: Service, url: string): Promise<Heard[] | undefined> {
  const name = filmFor(url)
  const sample = INSPIRATIONS[name]
  if (!url || sample) return sample?.lines
  const talk = await readFile(talkFile(service, name), 'utf8').catch(() => undefined)
  return talk && JSON.parse(talk)
}
