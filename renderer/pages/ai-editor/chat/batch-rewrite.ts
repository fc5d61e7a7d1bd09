import type { TextChip } from '../../../ui/text-chips/text-chips'
import type { ShotSet } from '../editor-session'

const ARROW = '▼'
/** As it stands in the message, with the arrow that opens the choice. */
export const referenceText = (reference: string): string => reference + ARROW

/** The request that "批量仿写" writes; the user fills in what stands in brackets. */
export const batchRewriteTemplate = (reference: string): string =>
  [
    '帮我写仿写[输入数量]条，仿写文字长度是[原文保持一致（1倍）]',
    '我的其他要求是：[例：根据产品名字"换季修护精华"进行仿写、加上优惠信息：双十一打9折]',
    `引用文案是${referenceText(reference)}`,
  ].join('')

export function referenceOf(shotNames: readonly string[], ticked: ShotSet): string {
  const named = shotNames.filter((_name, index) => ticked.has(index))
  return named.length && named.length === shotNames.length ? '#全部分镜' : `#${named.join('、')}`
}

/** Where the text names the ticked shots. */
export function findReference(text: string, reference: string): TextChip | undefined {
  const shown = referenceText(reference)
  const start = reference ? text.lastIndexOf(shown) : -1
  return start < 0 ? undefined : { start, end: start + shown.length, className: 'batch-ref-picker' }
}

const BLANK = /\[[^[\]\n]+\]/g

/** The blanks of the template and its reference, in order. */
export function findRequestChips(text: string, reference: string): TextChip[] {
  if (!reference) return []
  const named = findReference(text, reference)
  const blanks = [...text.matchAll(BLANK)].map(({ index, 0: blank }) => ({
    start: index,
    end: index + blank.length,
    isOpen: true,
  }))
  if (!named) return blanks
  return [...blanks.filter(({ start, end }) => end <= named.start || start >= named.end), named].toSorted(
    (a, b) => a.start - b.start,
  )
}
