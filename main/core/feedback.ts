import { createReadStream } from 'node:fs'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { buffer } from 'node:stream/consumers'
import { objects } from '../../bridge/objects'
import { defaultError } from '../../common/errors'
import type { ImageBytes } from '../../common/records/core'
import { writeAppLog } from './app-log'
import { postJson } from './backend-client'
import { handle } from './channels'
import { dialogs } from './dialogs'
import { mergeAppLogsToTempFile } from './merge-app-logs'
import { assertTexts } from './moderation'
import { imageExtension, readClipboardImage } from './page-images'
import { putLocalFile } from './presigned-put'

const MAX_CONTENT_CHARS = 2000
const MAX_IMAGES = 6
const MAX_IMAGE_BYTES = 8 * 1024 * 1024
const IMAGE_TYPES = ['jpg', 'png', 'webp', 'gif', 'bmp']

interface UploadCredential {
  prefix: string
  method?: string
  log: { uploadUrl: string; objectKey: string }
  images?: { uploadUrl: string }[]
}
interface Screenshot {
  ext: string
  bytes: Uint8Array
}

export function registerFeedbackIpc(): void {
  handle(objects.feedback.submit, (_page, report) => submitBugFeedback(report?.content, report?.images))
  handle(objects.feedback.pickImages, pickImages)
  handle(objects.feedback.readClipboardImage, () => readClipboardImage())
}

export async function submitBugFeedback(description: unknown, images: unknown): Promise<{ id: number }> {
  const content = typeof description === 'string' ? description.trim() : ''
  if (!content) throw defaultError('请填写问题描述')
  if (content.length > MAX_CONTENT_CHARS) throw defaultError('问题描述不能超过2000字')
  await assertTexts('feedback.submit', [{ dataId: 'content', text: content }])
  const screenshots = readScreenshots(images)

  const log = await mergeAppLogsToTempFile()
  try {
    const ossKey = log || screenshots.length ? await upload(log, screenshots) : undefined
    const reply = await postJson<{ id?: unknown } | null>('/api/feedback', { content, ossKey })
    const id = Number(reply?.id) || 0
    writeAppLog({
      kind: 'feedback',
      event: 'submitted',
      id,
      hasLog: log !== null,
      imageCount: screenshots.length,
      prefix: ossKey,
    })
    return { id }
  } finally {
    if (log) await removeFolder(path.dirname(log))
  }
}

/** The page says what is too much. For that, one picture and one byte above the limits are enough. */
async function pickImages(): Promise<ImageBytes[]> {
  const filters = [{ name: '图片', extensions: [...IMAGE_TYPES, 'jpeg'] }]
  const files = await dialogs.openFiles({ title: '选择图片', filters, multiple: true })
  return Promise.all(
    files.slice(0, MAX_IMAGES + 1).map(async (file) => ({
      name: path.basename(file),
      mime: '',
      bytes: new Uint8Array(await buffer(createReadStream(file, { end: MAX_IMAGE_BYTES }))),
    })),
  )
}

function readScreenshots(images: unknown): Screenshot[] {
  const list: ImageBytes[] = Array.isArray(images) ? images : []
  if (list.length > MAX_IMAGES) throw defaultError(`最多上传${MAX_IMAGES}张图片`)
  return list.map((image) => {
    const bytes = image?.bytes
    if (!bytes?.length) throw defaultError('图片内容为空')
    if (bytes.length > MAX_IMAGE_BYTES) throw defaultError('单张图片不能超过8MB')
    const ext = imageExtension(image, IMAGE_TYPES)
    if (!ext) throw defaultError('不支持的图片格式')
    return { ext, bytes }
  })
}

/** Answers the storage key under which everything lies. */
async function upload(log: string | null, screenshots: Screenshot[]): Promise<string> {
  const credential = await postJson<UploadCredential | null>('/api/feedback/upload/credential', {
    images: screenshots.map(({ ext }) => ({ ext })),
  })
  if (!credential?.prefix || !credential.log?.uploadUrl || !credential.log.objectKey) throw defaultError('上传凭证无效')
  const method = credential.method || 'PUT'
  if (log) await putLocalFile(credential.log.uploadUrl, method, log)
  if (screenshots.length) await uploadScreenshots(screenshots, credential.images ?? [], method)
  return credential.prefix
}

async function uploadScreenshots(
  screenshots: Screenshot[],
  targets: { uploadUrl: string }[],
  method: string,
): Promise<void> {
  if (targets.length !== screenshots.length) throw defaultError('图片上传凭证数量不匹配')
  const folder = await mkdtemp(path.join(tmpdir(), 'lumivast-feedback-img-'))
  try {
    for (const [index, { ext, bytes }] of screenshots.entries()) {
      const file = path.join(folder, `${index + 1}.${ext}`)
      await writeFile(file, bytes)
      const uploadUrl = targets[index]?.uploadUrl
      if (!uploadUrl) throw defaultError('图片上传凭证无效')
      await putLocalFile(uploadUrl, method, file)
    }
  } finally {
    await removeFolder(folder)
  }
}

const removeFolder = (folder: string) => rm(folder, { recursive: true, force: true }).catch(() => undefined)
