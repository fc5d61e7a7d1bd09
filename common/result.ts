import { type AppErrorPayload, toAppErrorPayload, toUserFacingErrorMessage } from './errors'

/** What a request handler answers when a failure is data and not a rejection. */
export type IpcResult<T, E = string> = { ok: true; data: T } | { ok: false; error: E }

export const ipcOk = <T>(data: T): IpcResult<T, never> => ({ ok: true, data })
export const ipcFail = (failure: unknown): IpcResult<never, AppErrorPayload> => ({
  ok: false,
  error: toAppErrorPayload(failure),
})

/** Runs the work; a failure becomes the text that the user may read. */
export async function wrap<T>(work: () => T | Promise<T>): Promise<IpcResult<T>> {
  try {
    return { ok: true, data: await work() }
  } catch (failure) {
    return { ok: false, error: toUserFacingErrorMessage(failure) }
  }
}
