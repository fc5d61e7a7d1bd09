import { afterEach, expect, test, vi } from 'vitest'
import type { CloudItem } from '../../../../common/records/cloud'
import { collectCloudVideosFromFolder } from './material-payloads'

afterEach(() => void vi.unstubAllGlobals())

const folder = (id: number, folderRole: number) => ({ id, name: `${id}`, folder: true, folderRole })
const video = (id: number) => ({
  ...{ id, name: `${id}.mp4`, folder: false, fileFormat: 10, url: `https://drive/${id}.mp4` },
  indexJson: '{"duration":4}',
})
const drive: Record<number, object[]> = {
  1: [folder(2, 0), folder(3, 3), video(11)],
  2: [video(12), video(11)],
  3: [video(13)],
}

test('an import takes the material of a folder, and none of the films that were made of it', async () => {
  const browse = async ({ folderId }: { folderId: number }) => ({
    ...{ ok: true, data: { items: drive[folderId] as CloudItem[] } },
  })
  vi.stubGlobal('window', { cloud: { browse } })
  const found = async (...request: Parameters<typeof collectCloudVideosFromFolder>) =>
    (await collectCloudVideosFromFolder(...request)).map(({ id }) => id)
  expect(await found(1, 'allFolders')).toEqual(['12', '11'])
  expect(await found(1, 'currentOnly')).toEqual(['11'])
})
