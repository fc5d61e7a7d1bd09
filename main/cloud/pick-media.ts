import path from 'node:path'
import type { LocalFile } from '../../common/records/cloud'
import type { FileFilter } from '../../platform/desktop'
import { desktop } from '../core/desktop'
import { type MediaKind, mediaFilter } from './media-kinds'

const ANY_FILE: FileFilter = { name: '全部', extensions: ['*'] }

export const localFile = (filePath: string): LocalFile => ({ path: filePath, name: path.basename(filePath) })

interface PickOptions {
  title: string
  kinds: readonly MediaKind[]
  /** Name of the kinds' filter. */
  filterName?: string
  /** Offers all other files behind a second filter. */
  orAny?: boolean
  multiple?: boolean
}

/** Answers nothing when the dialog was closed. */
export async function pickMedia({ title, kinds, filterName, orAny, multiple }: PickOptions): Promise<LocalFile[]> {
  const filters = [mediaFilter(kinds, filterName), ...(orAny ? [ANY_FILE] : [])]
  return (await desktop().dialogs.openFiles({ title, filters, multiple })).map(localFile)
}
