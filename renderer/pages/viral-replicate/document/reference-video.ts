// The ways by which a reference video comes into the form.
import type { CloudItem } from '../../../../common/records/cloud'
import { translate } from '../../../i18n/translate'
import { durationFromIndexJson } from '../../../library/material/cloud-item'
import type { SourceDraft } from './form-draft'
import { resolveProjectRoots } from './material-project'
import type { ReplicateForm } from './replicate-form'

/** The longest video that the models take in one piece. */
export const CLONE_SEGMENT_SAFE_SEC = 14.99

/** A whole video of the drive. */
export const sourceOf = (
  item: Pick<CloudItem, 'id' | 'name' | 'url' | 'indexJson'>,
  durationSec?: number,
): SourceDraft => ({
  name: item.name,
  durationSec: durationSec || durationFromIndexJson(item),
  previewUrl: item.url ?? '',
  originId: item.id,
  segmentIds: [item.id],
})

/** Answers whether the video was taken: one that the user chose meanwhile stays. */
async function whileFetching(form: ReplicateForm, fetch: () => Promise<SourceDraft>): Promise<boolean> {
  const fetching = {}
  form.set({ fetching })
  const isAwaited = () => form.state.fetching === fetching
  try {
    const source = await fetch()
    if (!isAwaited()) return false
    form.set({ source, linkText: '' })
    return true
  } finally {
    if (isAwaited()) form.set({ fetching: null })
  }
}

/** From a share link, which stays in its field until the video is there. */
export async function fetchSourceFromLink(form: ReplicateForm, text = form.state.linkText): Promise<boolean> {
  const url = text.trim()
  if (!url) throw new Error(translate('aiFilm.err.pasteLink'))
  form.set({ linkText: url })
  return whileFetching(form, async () => {
    const { videoFolderId: parentId } = await resolveProjectRoots(form)
    const { item, duration } = await window.clone.sourceFromLink({ parentId, url })
    return sourceOf(item, duration)
  })
}

export async function splitLocalSource(form: ReplicateForm, localPath: string, name: string): Promise<boolean> {
  return whileFetching(form, async () => {
    const { videoFolderId: parentId } = await resolveProjectRoots(form)
    const { items, sourceName, duration } = await window.clone.splitSourceVideo({ parentId, localPath })
    const [first] = items
    if (!first) throw new Error(translate('aiFilm.err.sourceUploadFailed'))
    return {
      name: sourceName || name || first.name,
      durationSec: duration || durationFromIndexJson(first),
      previewUrl: first.url ?? '',
      // One of several segments must never pass for the whole video.
      ...(items.length === 1 && { originId: first.id }),
      segmentIds: items.map(({ id }) => id),
    }
  })
}
