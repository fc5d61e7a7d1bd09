// Gates that user texts and images pass before a feature publishes or processes them.
import { defaultError } from '../../common/errors'
import { postJson } from './backend-client'

const MODERATION_API = { text: '/api/moderation/text', images: '/api/moderation/images' } as const
const TEXT_BATCH_SIZE = 50
const DEFAULT_REJECT_MESSAGE = '内容包含违规信息（色情/暴力/涉政等），请修改后重试'

export interface TextItem {
  /** Names the piece, such as "content" or "title". */
  dataId: string
  text: string
}
export interface ImageItem {
  objectKey: string
}
export interface Verdict {
  pass: boolean
  message?: string
}

/** Throws the first refusal as a text for the user. `scene` tells the backend where the texts come from. */
export const assertTexts = async (scene: string, items: TextItem[]) =>
  refuseUnlessPassed(await checkTexts(scene, items))
/** As `assertTexts`, for images already in the object storage. */
export const assertImages = async (scene: string, objectKeys: string[]) =>
  refuseUnlessPassed(
    await checkImages(
      scene,
      objectKeys.map((objectKey) => ({ objectKey })),
    ),
  )

export async function checkTexts(scene: string, items: TextItem[]): Promise<Verdict[]> {
  const written = items.filter((item) => typeof item?.text === 'string' && item.text.trim())
  const verdicts: Verdict[] = []
  for (let start = 0; start < written.length; start += TEXT_BATCH_SIZE)
    verdicts.push(...(await ask(MODERATION_API.text, scene, written.slice(start, start + TEXT_BATCH_SIZE))))
  return verdicts
}

export async function checkImages(scene: string, items: ImageItem[]): Promise<Verdict[]> {
  const uploaded = items.filter((item) => item?.objectKey)
  return uploaded.length ? ask(MODERATION_API.images, scene, uploaded) : []
}

async function ask(path: string, scene: string, items: object[]): Promise<Verdict[]> {
  const verdicts = await postJson<Verdict[]>(path, { scene, items })
  if (!Array.isArray(verdicts)) throw defaultError('内容审核未完成，请稍后重试')
  return verdicts
}

function refuseUnlessPassed(verdicts: Verdict[]): void {
  const refused = verdicts.find((verdict) => !verdict?.pass)
  if (refused !== undefined) throw defaultError(refused?.message || DEFAULT_REJECT_MESSAGE)
}
