/*
 * Asks the backend for the release notes and falls back to a fixed line when the request fails or
 * leaves no usable line.
 */
import { requestJson } from '../core/backend-client'
import { formatError, warn } from './update-log'

export const fallbackNotes = (): string[] => ['修复若干BUG']

/** What the new version brings, a line each. Never rejects. */
export async function fetchUpdateNotes(): Promise<string[]> {
  try {
    const reply = await requestJson<{ content?: unknown } | null>('/api/app/version', {}, { auth: false })
    // Content that is no array counts as empty; [' a ', ''] becomes ['a'].
    const lines = Array.isArray(reply?.content) ? reply.content.map((line) => String(line).trim()).filter(Boolean) : []
    return lines.length ? lines : fallbackNotes()
  } catch (failure) {
    warn('fetch update notes failed:', formatError(failure))
    return fallbackNotes()
  }
}
