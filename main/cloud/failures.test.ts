import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { runFfmpegBuffered } from '../media/run-ffmpeg'
import { freshDesktop } from '../media/test-clips'
import { reasonOf } from './failures'
import { safeFileName } from './safe-name'

/** A file of Linux on which every write meets a full disk. */
const FULL = '/dev/full'

test.skipIf(!existsSync(FULL))('a full disk is named, whoever met it', async () => {
  freshDesktop()
  const tone = ['-f', 'lavfi', '-i', 'sine=d=3', '-f', 'wav', FULL]
  const works = [writeFile(FULL, 'x'), runFfmpegBuffered(['-y', '-v', 'error', ...tone])]
  for (const work of works)
    expect(reasonOf(await work.catch((failure) => failure))).toBe('磁盘空间不足，请清理磁盘后重试')
})

test.each([
  ['../../a/b:c.mp4', '_.._a_b_c.mp4'],
  [' 新品\n上市? ', '新品_上市_'],
  ['...', '片'],
  [undefined, '片'],
  [`${'长'.repeat(300)}.mp4`, `${'长'.repeat(78)}.mp4`],
  [`${'x'.repeat(300)}.mp4`, `${'x'.repeat(116)}.mp4`],
])('names from outside become local ones %#', (name, safe) => expect(safeFileName(name, '片')).toBe(safe))
