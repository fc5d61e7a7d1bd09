import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { ImageBytes } from '../../../common/records/core'
import { postJson } from '../../core/backend-client'
import { assertImages } from '../../core/moderation'
import { imageExtension } from '../../core/page-images'
import { inPool, uploadConcurrency } from '../../core/pool'
import { putLocalFile } from '../../core/presigned-put'
import { encodeWebp } from '../../media/webp'
import { inWorkFolder } from '../../media/work-folders'
import { IMAGE_GEN_API } from '../paths'

const MAX_IMAGES = 10
const MAX_BYTES = 10_000_000
const QUALITIES = [80, 65]
const TYPES = ['jpg', 'png', 'bmp', 'webp']

interface Credentials {
  method?: string
  images?: { uploadUrl?: string; objectKey?: string }[]
}

/** Brings reference images into the storage; answers their keys in the order given. */
export async function uploadImages(images: ImageBytes[]): Promise<{ keys: string[] }> {
  if (!Array.isArray(images) || !images.length) throw defaultError('请选择要上传的图片')
  if (images.length > MAX_IMAGES) throw defaultError(`最多上传${MAX_IMAGES}张图片`)
  const checked = images.map(checkImage)
  return inWorkFolder(async (folder) => {
    const files = await inPool(checked, uploadConcurrency(), ({ ext, bytes }, index) =>
      writeImage(bytes, path.join(folder, `${index + 1}.${ext}`)),
    )
    const keys = await store(files)
    await assertImages('image-gen.upload', keys)
    // A picture that is gone when it is used is told of by its name.
    await postJson(IMAGE_GEN_API.uploadConfirm, { objectKeys: keys, names: images.map(({ name }) => name) })
    return { keys }
  })
}

function checkImage(image: ImageBytes): { ext: string; bytes: Uint8Array } {
  const bytes = image?.bytes
  if (!bytes?.length) throw defaultError('图片内容为空')
  const ext = imageExtension(image, TYPES)
  if (!ext) throw defaultError('仅支持 jpg / png / bmp / webp')
  return { ext, bytes }
}

/** Answers the file that is small enough, which is another one for a large image. */
async function writeImage(bytes: Uint8Array, file: string): Promise<string> {
  await writeFile(file, bytes)
  if (bytes.length <= MAX_BYTES) return file
  const smaller = path.format({ dir: path.dirname(file), name: `${path.parse(file).name}-small`, ext: '.webp' })
  for (const quality of QUALITIES) {
    const encoded = await encodeWebp(file, smaller, quality).catch(() => undefined)
    if (encoded && encoded.length <= MAX_BYTES) return smaller
  }
  throw defaultError('图片超过10MB，自动压缩失败，请换一张稍小的图片重试')
}

async function store(files: string[]): Promise<string[]> {
  const answer = await postJson<Credentials | null>(IMAGE_GEN_API.uploadCredential, {
    images: files.map((file) => ({ ext: path.extname(file).slice(1) })),
  })
  const places = answer?.images ?? []
  if (places.length !== files.length) throw defaultError('上传凭证数量不一致')
  return inPool(files, uploadConcurrency(), async (file, index) => {
    const { uploadUrl, objectKey } = places[index] ?? {}
    if (!uploadUrl || !objectKey) throw defaultError('上传凭证无效')
    await putLocalFile(uploadUrl, answer?.method || 'PUT', file)
    return objectKey
  })
}
