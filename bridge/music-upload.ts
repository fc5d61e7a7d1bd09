/*
 * Contract for bringing music in from a link or from local files, with progress and log lines
 * pushed beside the answer. Paths from pickLocals fit straight into fromLocal.
 */
import type { CloudItem } from '../common/records/cloud'
import type { LogLine, PhaseProgress } from '../common/records/core'
import { plain, push } from './member'

export const musicUpload = {
  pickLocals: plain<() => { paths: string[] }>('musicUpload:pickLocals'),
  fromLink:
    plain<(request: { url: string; parentId: number; vocalSeparate?: boolean }) => { item: CloudItem }>(
      'musicUpload:fromLink',
    ),
  fromLocal:
    plain<
      (request: { paths: string[]; parentId: number; vocalSeparate?: boolean }) => {
        items: CloudItem[]
        /**
         * Stands beside items, so a call can resolve with some files imported and others failed;
         * check both lists.
         */
        errors: string[]
      }
    >('musicUpload:fromLocal'),
  onProgress: push<PhaseProgress>('musicUpload:progress'),
  onLog: push<LogLine>('musicUpload:log'),
}
