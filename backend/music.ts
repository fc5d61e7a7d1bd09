import { type Family, members } from './base/routes'
import type { Service } from './base/service'
import { sampleFile } from './sample/files'
import { record, songSeconds } from './studio/music/song'
import { SONGS } from './studio/music/songs'

const SQUARE = 'crop=iw:iw,scale=320:320:flags=lanczos'
const songNamed = (name: string) => SONGS[Number(name) - 1]

export function openMusic({ objects, programs }: Service): void {
  objects.share('music', async (name, target) => {
    const song = songNamed(name)
    if (song) await record(programs, song, target)
  })
  objects.share('music-covers', async (name, target) => {
    const song = songNamed(name)
    if (song) await programs.ffmpeg(['-i', sampleFile(`${song.cover}.webp`), '-vf', SQUARE, target])
  })
}

export const music: Family = {
  'GET /api/bgm/list': members(({ service: { objects } }) => ({
    tagLabels: [...new Set(SONGS.flatMap((song) => song.tags))],
    items: SONGS.map((song, index) => ({
      id: index + 1,
      name: song.name,
      tags: song.tags,
      durationMs: Math.round(songSeconds(song) * 1000),
      url: objects.address(`shared/music/${index + 1}.mp3`),
      coverUrl: objects.address(`shared/music-covers/${index + 1}.webp`),
    })),
  })),
}
