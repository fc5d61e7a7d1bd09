import { toAppErrorPayload } from '../common/errors'
import type { IpcResult } from '../common/result'
import type { PageBridge } from '../platform/page-bridge'
import type { KeptPush, Member } from './member'
import { type Bridge, objects } from './objects'

/** Asks a channel whose handler answers an envelope: gives the data, or throws the user's text alone. */
async function invokeOk(platform: PageBridge, channel: string, args: unknown[]): Promise<unknown> {
  let failure: unknown
  try {
    const reply = (await platform.invoke(channel, ...args)) as IpcResult<unknown, unknown>
    if (reply?.ok) return reply.data
    failure = reply?.error
  } catch (thrown) {
    failure = thrown
  }
  throw new Error(toAppErrorPayload(failure).msg)
}

/** Puts the changes of a kept push together again, for all its listeners. */
function keepWhole({ channel, wholeFrom, merge }: KeptPush<unknown, unknown>, platform: PageBridge) {
  const listeners = new Set<(whole: unknown) => void>()
  let whole: unknown
  let asking = false
  const tell = (next: unknown) => {
    whole = next
    for (const listener of [...listeners]) listener(next)
  }
  const ask = async () => {
    asking = true
    try {
      tell(await platform.invoke(wholeFrom))
    } catch {
      // The next change asks again.
      whole = undefined
    } finally {
      asking = false
    }
  }
  const take = (change: unknown) => {
    // The answer that is on its way holds this change.
    if (asking) return
    const next = whole === undefined ? undefined : merge(whole, change)
    if (next === undefined) void ask()
    else tell(next)
  }
  let stop: (() => void) | undefined
  return (callback: (whole: unknown) => void) => {
    const listener = (next: unknown) => callback(next)
    listeners.add(listener)
    stop ??= platform.on(channel, take)
    return () => {
      listeners.delete(listener)
      if (listeners.size) return
      stop?.()
      stop = undefined
      whole = undefined
    }
  }
}

/** Turns one line of the contract into the function that pages call. */
export function pageSide(member: Member, platform: PageBridge): unknown {
  const { channel } = member
  if (member.kind === 'message') return (payload?: unknown) => platform.send(channel, payload)
  if (member.kind === 'push' && 'merge' in member) return keepWhole(member as KeptPush<unknown, unknown>, platform)
  if (member.kind === 'push')
    return (callback: (payload: unknown) => void) => {
      const remove = platform.on(channel, (payload) => callback(payload))
      return member.lasting ? undefined : remove
    }
  const { build, style } = member
  return (...args: unknown[]) => {
    const sent = build ? [build(...args)] : args
    return style === 'unwrapped' ? invokeOk(platform, channel, sent) : platform.invoke(channel, ...sent)
  }
}

/** Puts the bridge objects on the page's global scope. */
export function installBridge(platform: PageBridge, scope: object): void {
  const entries = Object.entries(objects).map(([name, members]) => [
    name,
    Object.fromEntries(Object.entries(members).map(([key, member]) => [key, pageSide(member as Member, platform)])),
  ])
  const bridge: Bridge = Object.fromEntries(entries)
  const pathForFile = (file: unknown) => {
    try {
      return platform.pathForFile(file as File) || ''
    } catch {
      return ''
    }
  }
  const all = { ...bridge, desktopFiles: { pathForFile }, api: { ...bridge.api, platform: platform.system } }
  for (const [name, members] of Object.entries(all))
    Object.defineProperty(scope, name, { value: Object.freeze(members), enumerable: true })
}
