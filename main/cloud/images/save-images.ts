import { defaultError } from '../../../common/errors'
import type { ImageResultRef, SavedImages } from '../../../common/records/image-gen'
import { requestJson } from '../../core/backend-client'
import { desktop } from '../../core/desktop'
import { dialogs } from '../../core/dialogs'
import { reasonOf } from '../../core/failures'
import { safeFileName } from '../../core/safe-name'
import { downloadFile, downloadIntoFolder, isWebAddress } from '../../media/download'
import { extensionOf } from '../media-kinds'
import { IMAGE_GEN_API } from '../paths'

const ADDRESS_KEYS = ['url', 'downloadUrl', 'ossUrl', 'fileUrl', 'data']
const EXTENSIONS: Record<string, string> = { png: 'png', jpg: 'jpg', jpeg: 'jpg', webp: 'webp', bmp: 'bmp' }
const MAX_NAME_CHARS = 60

const extensionAt = (url: string): string =>
  (URL.canParse(url) && EXTENSIONS[extensionOf(new URL(url).pathname)]) || 'png'

async function addressOf({ taskId, index }: ImageResultRef): Promise<string> {
  const answer = await requestJson<unknown>(IMAGE_GEN_API.resultDownload(taskId, index))
  const fields = (typeof answer === 'object' && answer !== null ? answer : {}) as Record<string, unknown>
  const found = [answer, ...ADDRESS_KEYS.map((key) => fields[key])].find((value) => typeof value === 'string' && value)
  if (typeof found !== 'string') throw defaultError('下载地址为空')
  return found
}

const nameOf = ({ taskId, index }: ImageResultRef, url: string) => `ai-image-${taskId}-${index + 1}.${extensionAt(url)}`

const isResult = (item: ImageResultRef | undefined): item is ImageResultRef =>
  Number.isSafeInteger(item?.taskId) && Number.isSafeInteger(item?.index)

const chooseFolder = (title: string) => dialogs.chooseFolder({ title, start: desktop().folders.downloads })

/** Saves generated images into a folder that the user chooses, one after the other. */
export async function saveResults(items: ImageResultRef[]): Promise<SavedImages> {
  const results = (Array.isArray(items) ? items : []).filter(isResult)
  if (!results.length) throw defaultError('没有可下载的素材')
  const directory = await chooseFolder('选择素材保存目录')
  if (!directory) return { cancelled: true, saved: 0, failed: 0 }
  const errors: string[] = []
  for (const result of results) {
    try {
      const url = await addressOf(result)
      await downloadIntoFolder(url, directory, nameOf(result, url))
    } catch (failure) {
      errors.push(reasonOf(failure))
    }
  }
  const [error] = errors
  return { cancelled: false, saved: results.length - errors.length, failed: errors.length, directory, error }
}

export async function downloadResult(result: ImageResultRef): Promise<{ cancelled: boolean; filePath?: string }> {
  if (!isResult(result)) throw defaultError('没有可下载的素材')
  const url = await addressOf(result)
  const place = { title: '保存图片', folder: desktop().folders.downloads, name: nameOf(result, url) }
  const filePath = await dialogs.chooseSavePath(place)
  if (!filePath) return { cancelled: true }
  await downloadFile(url, filePath)
  return { cancelled: false, filePath }
}

/** Saves an image that a task was made from. */
export async function saveInputImage({ url, name }: { url: string; name: string }) {
  if (!isWebAddress(url)) throw defaultError('图片地址无效（只支持 http/https）')
  const directory = await chooseFolder('选择参考素材保存目录')
  if (!directory) return { cancelled: true, saved: false }
  const safe = safeFileName(name, '').replace(/\s+/g, '_').slice(0, MAX_NAME_CHARS) || 'reference'
  const filePath = await downloadIntoFolder(url, directory, `${safe}.${extensionAt(url)}`)
  return { cancelled: false, saved: true, directory, filePath }
}
