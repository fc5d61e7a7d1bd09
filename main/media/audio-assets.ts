import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { WaveformIndex } from '../../common/records/compose'
import { fileBytes } from './file-bytes'
import { mediaInput } from './media-input'
import { probeMedia } from './probe'
import { runFfmpegBuffered } from './run-ffmpeg'
import { webpOutput, writeWebp } from './webp'
import { ensureAssetWorkDir, keepOnSuccess } from './work-folders'

const WAVEFORM = { width: 2000, height: 120, color: '0x3370ff', quality: 80 }

/** Takes the sound out of a file; mono unless stereo is asked for. */
export async function extractAudioToMp3(
  sourcePath: string,
  outputPath: string,
  { stereo = false, bitrateKbps = stereo ? 192 : 128 }: { stereo?: boolean; bitrateKbps?: number } = {},
): Promise<void> {
  const encode = ['-vn', '-c:a', 'libmp3lame', '-ac', stereo ? '2' : '1', '-b:a', `${bitrateKbps}k`]
  await runFfmpegBuffered(['-y', '-v', 'error', ...mediaInput(sourcePath), ...encode, outputPath])
  if (!(await fileBytes(outputPath))) throw new Error('MP3 提取失败')
}

/** The waveform picture of a sound file. The caller removes `workDir`. */
export async function prepareAudioAssets(
  sourcePath: string,
): Promise<{ wavePath: string; index: WaveformIndex; workDir: string }> {
  const { duration } = await probeMedia(sourcePath)
  const { width, height, color, quality } = WAVEFORM
  const index: WaveformIndex = { type: 'waveform', duration: Number(duration.toFixed(3)), width, height }
  return keepOnSuccess(await ensureAssetWorkDir('audio'), async (workDir) => {
    const wavePath = path.join(workDir, 'wave.webp')
    const draw = ['-filter_complex', `compand,showwavespic=s=${width}x${height}:colors=${color}`, '-frames:v', '1']
    await writeWebp(
      [...mediaInput(sourcePath), ...draw, ...webpOutput(quality, wavePath)],
      wavePath,
      '音频波形图生成失败',
    )
    await writeFile(path.join(workDir, 'index.json'), JSON.stringify(index))
    return { wavePath, index, workDir }
  })
}
