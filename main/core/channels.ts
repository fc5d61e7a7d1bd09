import type { AnyRequest, Message, Push, Request, Style } from '../../bridge/member'
import { ipcFail, ipcOk, wrap } from '../../common/result'
import type { MainWindow, Page } from '../../platform/desktop'
import { desktop } from './desktop'
import { describeFailure } from './failures'

type Serve<R> = R extends Request<Style, infer _, infer S> ? S : never
type MaybeLater<T> = T | Promise<T>

/**
 * A handler is given the page that asks and the arguments; it answers data or throws. The member's style is applied
 * here, and what systems and programs say of a failure is put into the user's words.
 */
export function handle<R extends AnyRequest>(
  member: R,
  handler: NoInfer<(page: Page, ...args: Parameters<Serve<R>>) => MaybeLater<Awaited<ReturnType<Serve<R>>>>>,
): void {
  const run = async (page: Page, ...args: unknown[]) => {
    try {
      return await handler(page, ...(args as Parameters<Serve<R>>))
    } catch (failure) {
      throw describeFailure(failure)
    }
  }
  const styled = {
    plain: run,
    record: run,
    wrapped: (page: Page, ...args: unknown[]) => wrap(() => run(page, ...args)),
    unwrapped: async (page: Page, ...args: unknown[]) => {
      try {
        return ipcOk(await run(page, ...args))
      } catch (failure) {
        return ipcFail(failure)
      }
    },
  }
  desktop().channels.handle(member.channel, styled[member.style])
}

/** One-way messages from pages. */
export const listen = <T>(member: Message<T>, listener: (page: Page, payload: T) => void): (() => void) =>
  desktop().channels.listen(member.channel, listener)

// biome-ignore lint/suspicious/noConfusingVoidType: a push without payload is typed as void
type Payload<T> = [T] extends [void] ? [] : [payload: T]

/** To every open window. */
export const broadcast = <T>(event: Push<T>, ...payload: Payload<T>): void =>
  desktop().channels.broadcast(event.channel, payload[0])

/** To the page that made a request. */
export const sendTo = <T>(page: Page, event: Push<T>, ...payload: Payload<T>): void =>
  page.send(event.channel, payload[0])

let mainWindow: MainWindow | undefined
export const currentWindow = () => mainWindow
export const setCurrentWindow = (window: MainWindow | undefined) => {
  mainWindow = window
}

/** To the main window; lost when there is none. */
export const send = <T>(event: Push<T>, ...payload: Payload<T>): void =>
  mainWindow?.page.send(event.channel, payload[0])
export type Send = typeof send
