import { prepareAudioAssets } from '../../media/audio-assets'
import { prepareImageAssets } from '../../media/covers'
import { makeVideoAssets, planVideoAssets } from '../../media/video-assets'
import type { MediaKind } from '../media-kinds'

/** What the drive is told of the pictures beside a file. */
export interface AssetKeys {
  coverKey?: string
  spriteKey?: string
  indexJson?: string
}
export interface DrawnAssets {
  /** In the order of `uses`; there may be fewer. */
  paths: string[]
  workDir: string
  describe(keys: string[]): AssetKeys
}
/** Pictures that show a file in the drive. What they are is known first, so that they can be made while the file is sent. */
export interface DerivedAssets {
  uses: ('cover' | 'sprite' | 'wave')[]
  draw(signal: AbortSignal): Promise<DrawnAssets>
}

async function videoAssets(filePath: string): Promise<DerivedAssets> {
  const plan = await planVideoAssets(filePath)
  return {
    uses: ['cover', ...Array<'sprite'>(plan.sheetCount).fill('sprite')],
    async draw(signal) {
      const { coverPath, spritePaths, index, workDir } = await makeVideoAssets(plan, signal)
      const describe = ([coverKey, ...images]: string[]) => ({
        coverKey,
        spriteKey: images[0],
        indexJson: JSON.stringify({ ...index, images }),
      })
      return { paths: [coverPath, ...spritePaths], workDir, describe }
    },
  }
}

const audioAssets = async (filePath: string): Promise<DerivedAssets> => ({
  uses: ['wave'],
  async draw() {
    const { wavePath, index, workDir } = await prepareAudioAssets(filePath)
    return { paths: [wavePath], workDir, describe: ([spriteKey]) => ({ spriteKey, indexJson: JSON.stringify(index) }) }
  },
})

const imageAssets = async (filePath: string): Promise<DerivedAssets> => ({
  uses: ['cover'],
  async draw() {
    const { coverPath, workDir } = await prepareImageAssets(filePath)
    return { paths: [coverPath], workDir, describe: ([coverKey]) => ({ coverKey }) }
  },
})

const ASSETS = { video: videoAssets, audio: audioAssets, image: imageAssets }
export const planDerivedAssets = async (kind: MediaKind | undefined, filePath: string) => kind && ASSETS[kind](filePath)
