import type { Service } from '../base/service'
import type { ImageTaskRow, State } from '../base/state'
import { binOutputs } from '../drive/outputs'
import { addEntry, projectRoots } from '../drive/projects'
import { eraseFiles } from '../drive/purge'
import { type Poster, paintPoster } from '../studio/posters'

const QUEUE_SECONDS = 1
const WORK_SECONDS = 3

export const GEN_TYPES: Record<number, string> = { 1: '爆款首图', 2: '商品套图', 3: '电商详情页', 4: '好图替换' }
export const SCENE_TYPES: Record<number, string> = {
  1: '白底图',
  2: '引流主图',
  3: '细节展示',
  4: '核心卖点',
  5: '场景带入',
  6: '角度展示',
  7: '商品特效',
  8: '竞品对比',
  9: '结构特写',
}
const PLAIN_SCENE = 1
const SIZES = [
  [1024, 1024],
  [960, 1280],
  [720, 1280],
] as const
const LONGEST_SIDE = 1536

/** The dark and the light colour of each scheme. */
const SCHEMES = [
  ['#111111', '#ffffff'],
  ['#5b21b6', '#ede9fe'],
  ['#0369a1', '#e0f2fe'],
  ['#dc2626', '#fef3c7'],
  ['#065f46', '#ecfdf5'],
  ['#111111', '#f5f5f5'],
  ['#9d174d', '#fdf2f8'],
  ['#b45309', '#fffbeb'],
  ['#0f172a', '#f1f5f9'],
] as const
const POINTS = ['质感一眼可见', '细节经得起看', '日常使用更省心', '送礼自用都合适', '好看更好用']

type Given = Omit<ImageTaskRow, 'id' | 'enterpriseId' | 'userId' | 'results' | 'createTime' | 'updateTime'>
export type Wishes = Partial<Given> & {
  genType: number
  inputKeys: string[]
  count: number
  /** Words of an earlier picture that this one takes over. */
  texts?: string[]
}

/**
 * The first phrase of a text, short enough for a headline, without the number that it may have in a list. Latin letters
 * are narrower than Chinese ones, and their words stay whole.
 */
function phrase(text: string, length: number): string {
  const [first = ''] = text.replace(/^\s*\d+\.\s*/, '').split(/[，。,.!！？?\n]/)
  if (/\p{Script=Han}/u.test(first)) return [...first].slice(0, length).join('')
  const most = Math.round(1.5 * length)
  return first.length > most ? first.slice(0, most + 1).replace(/\s*\S*$/, '') || first.slice(0, most) : first
}

function textsFor(task: ImageTaskRow, index: number): string[] {
  const { genType, productName, instruction, sceneTypes } = task
  const scene = sceneTypes[index] ?? 0
  if (genType === 4 || scene === PLAIN_SCENE) return []
  const headline = phrase(productName, 12) || phrase(instruction, 12) || '新品上市'
  const badge = genType === 2 ? (SCENE_TYPES[scene] ?? '商品图') : genType === 3 ? `卖点 ${index + 1}` : '爆款推荐'
  return [headline, POINTS[index % POINTS.length] ?? '', badge]
}

function sizeOf({ sizeCode, replicateSize }: ImageTaskRow): { width: number; height: number } {
  const [width = 1024, height = 1024] = replicateSize?.split('*').map(Number) ?? SIZES[sizeCode] ?? []
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height))
  return { width: Math.max(2, Math.round(width * scale)), height: Math.max(2, Math.round(height * scale)) }
}

/** Of several photos of a product each picture shows another one; a replacement is made of all. */
export const photosOf = ({ genType, inputKeys }: ImageTaskRow, index: number): string[] =>
  genType === 4 ? inputKeys : inputKeys.slice(index % inputKeys.length).slice(0, 1)

function posterOf({ objects }: Service, task: ImageTaskRow, index: number, texts: string[]): Poster {
  const [ground, ink] = SCHEMES[task.colorSchemeCode] ?? SCHEMES[0]
  const [photo = '', ...cards] = photosOf(task, index).map((key) => objects.file(key) ?? '')
  return {
    photo,
    cards,
    ...sizeOf(task),
    texts,
    ground,
    ink,
    plain: task.sceneTypes[index] === PLAIN_SCENE,
  }
}

async function paintResult(service: Service, task: ImageTaskRow, index: number): Promise<void> {
  const { state, objects, programs, keeper } = service
  const result = task.results[index]
  if (!result || result.status === 2) return
  const texts = result.texts.length ? result.texts : textsFor(task, index)
  const target = `${await objects.draft()}.png`
  await paintPoster(programs, posterOf(service, task, index, texts), target)
  const key = await keeper.put(task, target)
  await objects.discard(target)
  if (!state.images.get(task.id)) return objects.remove([key])
  const size = (await objects.open(key))?.size ?? 0
  const { aiImageFolderId: parentId } = projectRoots(state, task.projectId)
  const name = `AI商品图-${task.id}-${index + 1}.png`
  const file = { objectKey: key, size }
  const entry = addEntry(state, { enterpriseId: task.enterpriseId, parentId, name, uploadType: 6, file })
  if (task.recycled) binOutputs(state, [entry.id], true)
  Object.assign(result, { status: 2, fileId: entry.id, texts })
  update(service, task)
}

const update = ({ state }: Service, task: ImageTaskRow, changes: Partial<ImageTaskRow> = {}) =>
  state.images.update(task, { ...changes, updateTime: new Date().toISOString() })

/** There is no image model here: the user's own pictures are laid out with the asked words, colours and shape. */
export function paintTask(service: Service, task: ImageTaskRow): void {
  service.later(QUEUE_SECONDS, () => update(service, task, { status: 1 }))
  service.later(QUEUE_SECONDS + WORK_SECONDS, async () => {
    try {
      for (const [index] of task.results.entries()) {
        if (!service.state.images.get(task.id)) return
        await paintResult(service, task, index)
      }
      update(service, task, { status: 2 })
    } catch (failure) {
      service.log(`Image task ${task.id} failed: ${failure}`)
      for (const result of task.results) if (result.status === 0) result.status = 3
      update(service, task, { status: 3 })
    }
  })
}
export function resumeImages(service: Service): void {
  for (const task of service.state.images.where(({ status }) => status < 2)) paintTask(service, task)
}

/** Pages know a generated picture also by a negative id: minus (task id times 100 plus its place from 1). */
export function realFileId({ images }: State, enterpriseId: number, id: number): number {
  if (id >= 0) return id
  const task = images.get(Math.floor((-id - 1) / 100))
  return (task?.enterpriseId === enterpriseId && task.results[(-id - 1) % 100]?.fileId) || 0
}

const outputsOf = (tasks: ImageTaskRow[]) => tasks.flatMap((task) => task.results.map(({ fileId }) => fileId))

export function binImages(service: Service, tasks: ImageTaskRow[], recycled: boolean): void {
  for (const task of tasks) update(service, task, { recycled })
  binOutputs(service.state, outputsOf(tasks), recycled)
}

export async function removeImages(service: Service, tasks: ImageTaskRow[]): Promise<void> {
  service.state.images.remove(tasks)
  await eraseFiles(service, tasks[0]?.enterpriseId ?? 0, outputsOf(tasks))
}
