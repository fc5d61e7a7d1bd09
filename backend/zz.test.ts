import { test } from 'vitest'
import { record, songSeconds } from './studio/music/song'
import { SONGS } from './studio/music/songs'
import { Programs } from './studio/programs'

test('x', async () => {
  const p = new Programs(new AbortController().signal)
  for (const [i, song] of SONGS.entries()) {
    const s = performance.now()
    await record(p, song, `/tmp/es/song${i}.mp3`)
    console.log(
      song.name,
      Math.round(performance.now() - s),
      songSeconds(song),
      await p.duration(`/tmp/es/song${i}.mp3`),
    )
  }
})
