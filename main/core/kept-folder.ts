import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from './desktop'

/** What films are made of, in the user's data. The login and the browser's cookies lie beside these. */
export const FILM_FOLDERS = [
  'media-cache',
  'downloads',
  'easy-mix-covers',
  'easy-mix-audio',
  'cloud-media',
  'media-normalize',
  'media-fit',
  'cloud-work',
] as const
export type FilmFolder = (typeof FILM_FOLDERS)[number]

export const filmFolder = (name: FilmFolder): string => path.join(desktop().folders.userData, name)

/** A folder in the user's data that stays. */
export async function keptFolder(name: FilmFolder): Promise<string> {
  const folder = filmFolder(name)
  await mkdir(folder, { recursive: true })
  return folder
}
