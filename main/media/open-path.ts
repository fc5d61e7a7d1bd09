import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'
import type { Answer } from '../../common/records/compose'
import { desktop } from '../core/desktop'

/** Shows a file in the file manager, or opens a folder; where that is refused, the folder's first entry is shown. */
export async function openPath(wanted?: string): Promise<Answer<object>> {
  const trimmed = wanted?.trim()
  if (!trimmed) return { ok: false, error: '路径无效' }
  const target = path.resolve(trimmed)
  const found = await stat(target).catch(() => undefined)
  if (!found) return { ok: false, error: '路径不存在' }
  try {
    if (found.isDirectory()) await openFolder(target)
    else await desktop().revealInFolder(target)
    return { ok: true }
  } catch (failure) {
    return { ok: false, error: (failure instanceof Error && failure.message) || '打开失败' }
  }
}

async function openFolder(folder: string): Promise<void> {
  try {
    await desktop().openPath(folder)
  } catch (refusal) {
    const [first] = await readdir(folder).catch(() => [])
    if (!first) throw refusal
    await desktop().revealInFolder(path.join(folder, first))
  }
}
