import { expect, test } from 'vitest'
import type { CloudItem } from '../../../../common/records/cloud'
import { visibleRows } from '../document/cloud-tree'
import { smallDrive } from '../testing/small-drive'
import { menuActions } from './drive-menu'
import type { MenuTarget } from './use-drive-menu'

const [, project] = visibleRows(smallDrive(), () => false)
const item: CloudItem = { id: 1, name: 'a.mp4', folder: false, parentId: 0, uploadType: 1 }

test.each<[string, MenuTarget, boolean, string[]]>([
  ['project', { of: 'row', row: project as NonNullable<typeof project> }, false, ['delete-folder']],
  ['thing in the recycle bin', { of: 'binned', item }, true, ['purge-chosen']],
  ['recycle bin', { of: 'bin' }, true, ['purge-all']],
])('only the owner deletes a %s for good', (_, target, recycleMode, ownersOnly) => {
  const offered = (isOwner: boolean) => menuActions(target, { isOwner, recycleMode, hasBinned: false })
  expect(offered(true).filter((action) => !offered(false).includes(action))).toEqual(ownersOnly)
})
