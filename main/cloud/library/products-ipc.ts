import { objects } from '../../../bridge/objects'
import { handle } from '../../core/channels'

const { products } = objects
const NOT_OPEN = '商品功能暂未开放'

/** There is no product service yet; every request of the `products` object says so. */
export function registerProductsIpc(): void {
  handle(products.list, () => ({ ok: true, items: [], unsupported: true, message: NOT_OPEN }))
  for (const member of [products.preview, products.composition, products.testComposition, products.batchExport])
    handle(member, () => ({ ok: false, error: NOT_OPEN }))
}
