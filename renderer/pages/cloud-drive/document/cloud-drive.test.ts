import { afterEach, expect, test, vi } from 'vitest'
import { CloudDrive } from './cloud-drive'

afterEach(() => vi.unstubAllGlobals())

test('who comes back from the outputs of tasks sees the files that have arrived meanwhile', async () => {
  let items = [{ id: 1 }]
  const files = async () => ({ ok: true, data: { items, fileCount: items.length } })
  vi.stubGlobal('window', { cloud: { allFiles: files } })
  const drive = new CloudDrive({ toastError: () => {} } as never)
  drive.switchTab('image')
  const shown = () => drive.listing.state.items.map(({ id }) => id)
  await expect.poll(shown).toEqual([1])
  drive.switchBusinessView('remix')
  items = [{ id: 1 }, { id: 2 }]
  await drive.refreshEntries()
  expect(shown()).toEqual([1])
  drive.switchTab('image')
  await expect.poll(shown).toEqual([1, 2])
})
