import type { Bridge } from '../../../bridge/objects'
import type { ImageGenTask } from '../../../common/records/image-gen'
import type { IpcResult } from '../../../common/result'
import { placeOrder } from '../../task-center/paid-order'
import { askImageGen } from './ask-image-gen'

const NEWEST = 20

interface Order {
  genType: number
  /** Keys of uploaded pictures; a page knows none of those of the drive. */
  pictures: readonly (string | undefined)[]
  text: string
}

const isOf = ({ pictures, text }: Order, { inputImageKeys, instruction }: ImageGenTask): boolean =>
  pictures.some(Boolean)
    ? pictures.some((key) => key && inputImageKeys?.includes(key))
    : (instruction ?? '').trim() === text.trim()

export async function orderImages(
  order: Order,
  send: (imageGen: Bridge['imageGen']) => Promise<IpcResult<unknown>>,
): Promise<IpcResult<unknown>> {
  const query = { genType: order.genType, page: 1, pageSize: NEWEST, sortField: 'createTime' } as const
  const ask = async <Data>(call: (imageGen: Bridge['imageGen']) => Promise<IpcResult<Data>>): Promise<Data> => {
    const answer = await askImageGen(call)
    if (answer.ok) return answer.data
    throw new Error(answer.error)
  }
  return askImageGen(async () => {
    const newest = async () => (await ask((imageGen) => imageGen.listTasks(query))).items
    return {
      ok: true,
      data: await placeOrder(
        newest,
        (task) => isOf(order, task),
        () => ask(send),
      ),
    }
  })
}
