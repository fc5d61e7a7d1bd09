import type { LocalFile } from '../common/records/cloud'
import type { Answer } from '../common/records/compose'
import type { PhaseProgress } from '../common/records/core'
import type { UserVoice } from '../common/records/voice'
import { plain, push, record } from './member'

export const userVoice = {
  list: plain<(query: { keyword: string }) => { voices: UserVoice[]; defaultPreviewText: string }>('userVoice:list'),
  pickFile: record<() => Answer<{ file: LocalFile | null }>>('userVoice:pickFile'),
  createFromFile: record<(file: LocalFile) => Answer<{ voice: UserVoice }>>('userVoice:createFromFile'),
  onProgress: push<PhaseProgress>('userVoice:createProgress'),
  preview: plain<(request: { id: number; text: string }) => { voice: UserVoice }>('userVoice:preview'),
  remove: plain<(id: number) => { ok: true }>('userVoice:remove'),
  saveAudio:
    plain<
      (request: { url: string; fileName?: string }) => { cancelled: true } | { cancelled: false; filePath: string }
    >('userVoice:saveAudio'),
}
