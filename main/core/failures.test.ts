import { existsSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { expect, test, vi } from 'vitest'
import { systemDialogs } from '../../platform/system/dialogs'
import { runFfmpegBuffered, runFfprobe } from '../media/run-ffmpeg'
import { freshDesktop } from '../testing/test-clips'
import { reasonOf } from './failures'

const reasonFor = async (work: Promise<unknown>) => reasonOf(await work.catch((failure) => failure))

/** A file of Linux on which every write meets a full disk. */
const FULL = '/dev/full'

test.skipIf(!existsSync(FULL))('a full disk is named, whoever met it', async () => {
  freshDesktop()
  // FFmpeg writes the short one when it has ended, and calls that a success.
  const tone = (seconds: number) =>
    runFfmpegBuffered(['-y', '-v', 'error', '-f', 'lavfi', '-i', `sine=d=${seconds}`, '-f', 'wav', FULL])
  const reasons = await Promise.all([writeFile(FULL, 'x'), tone(3), tone(0.1)].map(reasonFor))
  expect(reasons).toEqual(Array(3).fill('磁盘空间不足，请清理磁盘后重试'))
})

test('no word of the system reaches the user', async () => {
  expect(await reasonFor(readFile(import.meta.dirname))).toBe('无法读写文件，请重试或换一个位置')
  const lost = Object.assign(new Error('connect ENETUNREACH 10.0.0.1:443'), { code: 'ENETUNREACH' })
  expect(reasonOf(lost)).toBe('网络波动，请稍后再试')
})

test.runIf(process.platform === 'linux')('a dialog that the system could not show is no cancel', async () => {
  vi.stubEnv('PATH', '')
  expect(await reasonFor(systemDialogs.chooseFolder({ title: '' }))).toBe('系统对话框无法打开，请重启应用后重试')
  vi.unstubAllEnvs()
})

test('what FFmpeg says of a broken file stays out of sight', async () => {
  freshDesktop()
  expect(await reasonFor(runFfprobe(['-v', 'error', import.meta.filename]))).toBe(
    '无法处理该文件，它可能已损坏或格式不受支持',
  )
})
