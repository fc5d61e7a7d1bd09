import { open } from 'node:fs/promises'
import { defaultError } from '../../common/errors'
import { describeFailure } from '../core/failures'
import { isWhole, probeRich, type RichMediaProbe } from './probe'

const INCOMPLETE = '文件不完整，可能没有下载完'
/** Whatever their names say. */
const SINGLE_PICTURE = /_pipe|image2/
/** How MP4 and MOV files begin. Many have the table of their content at their end. */
const FIRST_BOX = ['ftyp', 'wide', 'free', 'skip', 'mdat']

async function lacksItsEnd(filePath: string, failure: unknown): Promise<boolean> {
  if (!(failure instanceof Error && failure.message.includes('moov atom not found'))) return false
  const file = await open(filePath)
  try {
    const { buffer } = await file.read(Buffer.alloc(8))
    return FIRST_BOX.includes(buffer.toString('latin1', 4))
  } finally {
    await file.close()
  }
}

/** Measures a file that is to be a film; fails, in the user's words, for what could not be played as one to its end. */
export async function probeFilm(filePath: string): Promise<RichMediaProbe> {
  const probe = await probeRich(filePath).catch(async (failure) => {
    throw (await lacksItsEnd(filePath, failure)) ? defaultError(INCOMPLETE) : describeFailure(failure)
  })
  if (SINGLE_PICTURE.test(probe.formatName)) throw defaultError('文件是图片，不是视频')
  if (!probe.hasVideo) throw defaultError('文件里没有视频画面')
  if (!(await isWhole(filePath, probe.formatName))) throw defaultError(INCOMPLETE)
  return probe
}
