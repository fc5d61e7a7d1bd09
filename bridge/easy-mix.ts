/*
 * Contract for local media in the easy mix: picking, probing, preparing and registering files on
 * the user's machine. Its requests use the record style, so each resolves with a record that
 * carries its own `ok`, and pages branch on that instead of catching. Import progress comes
 * separately through a push.
 */
import type { EasyMixLocalVideo, LocalFile } from '../common/records/cloud'
import type { Answer } from '../common/records/compose'
import type { PhaseProgress } from '../common/records/core'
import { push, record } from './member'

/**
 * Base answer of registerLocalMedia; importBgmFromLocal adds a name. cloneVoiceFromLocal spells
 * out its own shape, as it has previewUrl and ossKey in place of playUrl.
 */
type LocalMedia = { id: string; path: string; playUrl: string; durationSeconds: number }

/**
 * A good answer can still be partial or empty: probeLocalVideoPaths counts its failures beside the
 * videos, and pickAvFile may give a null file, so test both after `ok`.
 */
export const easyMix = {
  pickLocalVideos: record<() => Answer<{ videos: EasyMixLocalVideo[] }>>('easyMix:pickLocalVideos'),
  probeLocalVideoPaths:
    record<(request: { paths: string[] }) => Answer<{ videos: EasyMixLocalVideo[]; failed: number }>>(
      'easyMix:probeLocalVideoPaths',
    ),
  prepareLocalVideo:
    record<(request: { id: string; path: string }) => Answer<{ video: EasyMixLocalVideo }>>(
      'easyMix:prepareLocalVideo',
    ),
  buildSprites:
    record<(request: { id: string; path: string }) => Answer<{ spriteUrl: string; indexJson: string }>>(
      'easyMix:buildSprites',
    ),
  pickAvFile: record<(options: { title?: string }) => Answer<{ file: LocalFile | null }>>('easyMix:pickAvFile'),
  cloneVoiceFromLocal:
    record<
      (file: LocalFile) => Answer<{
        id: string
        name: string
        ossKey: string
        previewUrl: string
        durationSeconds: number
        path: string
      }>
    >('easyMix:cloneVoiceFromLocal'),
  importBgmFromLocal: record<(file: LocalFile) => Answer<LocalMedia & { name: string }>>('easyMix:importBgmFromLocal'),
  registerLocalMedia:
    record<(request: { id: string; path: string }) => Answer<LocalMedia>>('easyMix:registerLocalMedia'),
  onAudioImportProgress: push<PhaseProgress>('easyMix:audioImportProgress'),
}
