// What the history says of a past rewrite, and how it is asked for again.
import type { RewriteRecord } from '../../../../../common/records/remix'
import { isRecord } from '../../../../../common/values'
import { getLocale, translate } from '../../../../i18n/translate'
import type { BatchRewriteDraft } from './rewrite-request'
import {
  REWRITE_STATUS_CANCELLED,
  REWRITE_STATUS_FAILED,
  REWRITE_STATUS_RUNNING,
  REWRITE_STATUS_SUCCESS,
} from './wait-for-rewrite'

export interface RewriteWishes {
  productName: string
  productIntro: string
  otherRequirements: string
}

const NAME = /根据产品名字"([^"]+)"/
const INTRO_MARKER = '我的产品介绍：\n\n'
const REMARK_OTHER_REQUIREMENTS_MARKER = '\n\n【其他要求】\n'
const RETRY_COUNT = 3

const toWishes = (productName: unknown, productIntro: unknown, otherRequirements: unknown): RewriteWishes => ({
  productName: String(productName ?? '').trim(),
  productIntro: String(productIntro ?? '').trim(),
  otherRequirements: String(otherRequirements ?? '').trim(),
})

/** Older records hold the instruction that was sent to the writer. */
export function parseRewriteRemarkText(remark: string): RewriteWishes {
  const [, name] = NAME.exec(remark) ?? []
  const start = remark.indexOf(INTRO_MARKER)
  if (start < 0) return toWishes(name, remark, '')
  const rest = remark.slice(start + INTRO_MARKER.length)
  const end = rest.indexOf(REMARK_OTHER_REQUIREMENTS_MARKER)
  if (end < 0) return toWishes(name, rest, '')
  return toWishes(name, rest.slice(0, end), rest.slice(end + REMARK_OTHER_REQUIREMENTS_MARKER.length))
}

export function parseRewriteRemark(remark = ''): RewriteWishes {
  if (remark.trim().startsWith('{')) {
    try {
      const fields: unknown = JSON.parse(remark)
      if (isRecord(fields) && 'productName' in fields)
        return toWishes(fields.productName, fields.productIntro, fields.otherRequirements)
    } catch {
      // A text that only looks like JSON.
    }
  }
  return parseRewriteRemarkText(remark)
}

export const productNameOf = ({ productName, remark }: RewriteRecord): string =>
  productName?.trim() || parseRewriteRemark(remark).productName

const nameAndIntro = ({ productName = '', productIntro = '' }: Partial<RewriteWishes>): string =>
  [productName.trim(), productIntro.trim()].filter(Boolean).join('｜')

export const rewriteRecordSummary = (record: RewriteRecord): string =>
  nameAndIntro(record) ||
  nameAndIntro(parseRewriteRemark(record.remark)) ||
  record.remark?.trim() ||
  translate('rewriteHistory.noRemark')

/** Everything but the product, which is typed anew. */
export function rewriteRecordToDraft(record: RewriteRecord, allShotIds: readonly string[]): BatchRewriteDraft {
  const hasOwn = [record.productName, record.productIntro, record.otherRequirements].some(Boolean)
  const { otherRequirements } = hasOwn ? toWishes('', '', record.otherRequirements) : parseRewriteRemark(record.remark)
  return {
    count: record.rewriteCount && record.rewriteCount > 0 ? record.rewriteCount : RETRY_COUNT,
    productName: '',
    productIntro: '',
    otherRequirements,
    shotIds: record.selectedShotIds?.length ? record.selectedShotIds : [...allShotIds],
  }
}

export function formatRewriteTime(time = ''): string {
  const date = new Date(time)
  return Number.isNaN(date.getTime()) ? time : date.toLocaleString(getLocale())
}

export function rewriteStatusLabel(status: number): string {
  if (status === REWRITE_STATUS_RUNNING) return translate('rewriteHistory.statusRunning')
  if (status === REWRITE_STATUS_SUCCESS) return translate('rewriteHistory.statusSuccess')
  if (status === REWRITE_STATUS_FAILED) return translate('rewriteHistory.statusFailed')
  if (status === REWRITE_STATUS_CANCELLED) return translate('rewriteHistory.statusCancelled')
  return translate('rewriteHistory.statusUnknown')
}
