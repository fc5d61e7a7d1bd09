// What the user asks a batch rewrite for, and what is remembered of it.
import type { RemixTask, TaskShot } from '../../../../../common/records/remix'
import { isRecord } from '../../../../../common/values'
import { currentUserId } from '../../../../account/current-user'
import type { LinesByShot, RewriteImportMode } from './merge-rewrite'

export const REWRITE_COUNT_MIN = 1
export const REWRITE_COUNT_MAX = 10
export const DEFAULT_REWRITE_COUNT = 1

export interface BatchRewriteDraft {
  /** New lines for each shot. */
  count: number
  productName: string
  productIntro: string
  otherRequirements: string
  /** In the order of the script. */
  shotIds: string[]
  importMode?: RewriteImportMode
}

export type RewriteForm = Required<Omit<BatchRewriteDraft, 'shotIds'>>

export function rewriteLimitsOf(limits: RemixTask['rewriteLimits']) {
  return {
    productName: limits?.maxProductNameLength ?? 100,
    productIntro: limits?.maxProductIntroLength ?? 500,
    otherRequirements: limits?.maxOtherRequirementsLength ?? 500,
  }
}

export function clampRewriteCount(value: unknown): number {
  const count = typeof value === 'string' && value.trim() ? Number(value) : value
  if (typeof count !== 'number' || !Number.isFinite(count)) return REWRITE_COUNT_MIN
  return Math.min(REWRITE_COUNT_MAX, Math.max(REWRITE_COUNT_MIN, Math.round(count)))
}

const FORM_KEY = 'lmv:batch-rewrite-form'

function readStored(key: string): Record<string, unknown> | undefined {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(key) ?? '')
    return isRecord(stored) ? stored : undefined
  } catch {
    return undefined
  }
}

function writeStored(key: string, value: unknown): void {
  try {
    localStorage.setItem(key, JSON.stringify(value))
  } catch {
    // Then it is not remembered.
  }
}

/** Nothing when somebody else filled it in last. */
export function readBatchRewriteForm(): RewriteForm | undefined {
  const stored = readStored(FORM_KEY)
  if (!stored || (stored.userId && stored.userId !== currentUserId())) return undefined
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  return {
    count: clampRewriteCount(stored.count),
    productName: text(stored.productName),
    productIntro: text(stored.productIntro),
    otherRequirements: text(stored.otherRequirements),
    importMode: stored.importMode === 'APPEND' ? 'APPEND' : 'OVERWRITE',
  }
}

export const saveBatchRewriteForm = (form: RewriteForm): void =>
  writeStored(FORM_KEY, { ...form, userId: currentUserId() })

/** A rewrite that is waited for. It outlives page and application. */
export interface PendingRewrite {
  taskId: number
  rewriteId: number
  draft: BatchRewriteDraft
  createdAt: number
  /** The lines of its shots as they were sent. */
  asked?: LinesByShot
}

export const PENDING_REWRITE_TTL_MS = 300_000
const pendingKey = (taskId: number) => `quorix:easy-mix:pending-rewrite:${taskId}`

export function readPendingRewrite(taskId: number): PendingRewrite | undefined {
  const stored = readStored(pendingKey(taskId))
  if (stored?.taskId !== taskId || typeof stored.rewriteId !== 'number' || !isRecord(stored.draft)) return undefined
  const { createdAt } = stored
  if (typeof createdAt === 'number' && Date.now() - createdAt <= PENDING_REWRITE_TTL_MS)
    return stored as unknown as PendingRewrite
  clearPendingRewrite(taskId)
  return undefined
}

export const savePendingRewrite = (pending: Omit<PendingRewrite, 'createdAt'>): void =>
  writeStored(pendingKey(pending.taskId), { ...pending, createdAt: Date.now() })

export function clearPendingRewrite(taskId: number): void {
  try {
    localStorage.removeItem(pendingKey(taskId))
  } catch {
    // It ends by its age.
  }
}

export const shotIdsInOrder = (shots: readonly TaskShot[], chosen: readonly string[]): string[] =>
  shots.map(({ shotId }) => shotId).filter((shotId) => chosen.includes(shotId))
