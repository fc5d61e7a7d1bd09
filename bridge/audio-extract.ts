import type { AudioExtraction } from '../common/records/cloud'
import type { Answer } from '../common/records/compose'
import { plain, record } from './member'

export const audioExtract = {
  pickFiles: plain<() => { paths: string[] }>('audioExtract:pickFiles'),
  pickFolder: plain<() => { paths: string[] }>('audioExtract:pickFolder'),
  extract:
    record<(request: AudioExtraction) => Answer<{ uploaded: number; failed: number; errors: string[] }>>(
      'audioExtract:extract',
    ),
}
