import type { IpcResult } from '../common/result'

// One line for each member of a bridge object: which channel carries it, in which style, and both sides' types.
// `Call` is what the page calls, `Serve` what the handler is given and answers; they differ only for members with `build`.

// biome-ignore lint/suspicious/noExplicitAny: stands for every function type, whatever its arguments
type AnyFunction = (...args: any[]) => any
export type Style = 'plain' | 'unwrapped' | 'wrapped' | 'record'

export interface Request<S extends Style, Call extends AnyFunction, Serve extends AnyFunction = Call> {
  kind: 'request'
  style: S
  channel: string
  build?: (...args: Parameters<Call>) => Parameters<Serve>[0]
  /** Never set: carries the types. */
  readonly types?: [Call, Serve]
}
export interface Push<T> {
  kind: 'push'
  channel: string
  /** The listener stays for the life of the page, and subscribing answers nothing. */
  lasting?: boolean
  readonly types?: T
}
/** A push whose whole state the page's side of the bridge keeps: only changes travel, listeners get it whole. */
export interface KeptPush<Whole, Change> extends Push<Change> {
  /** Channel of the request that answers the whole. */
  wholeFrom: string
  /** Undefined when the change does not fit what was kept; the whole is asked for then. */
  merge(whole: Whole, change: Change): Whole | undefined
}
export interface Message<T> {
  kind: 'message'
  channel: string
  readonly types?: T
}
export type AnyRequest = Request<Style, AnyFunction, AnyFunction>
export type Member = AnyRequest | Push<unknown> | Message<unknown>

const request =
  <S extends Style>(style: S) =>
  <Call extends AnyFunction>(channel: string): Request<S, Call> => ({ kind: 'request', style, channel })

/** Answers data; rejects with the platform's error, its prefix included. */
export const plain = request('plain')
/** Answers data; rejects with the user's text alone. */
export const unwrapped = request('unwrapped')
/** Never rejects: {ok, data} or {ok: false, error}. */
export const wrapped = request('wrapped')
/** Never rejects: a record of its own with `ok`. */
export const record = request('record')
export const push = <T = void>(channel: string): Push<T> => ({ kind: 'push', channel })
export const lastingPush = <T>(channel: string): Push<T> & { lasting: true } => ({
  kind: 'push',
  channel,
  lasting: true,
})
export const keptPush = <Whole, Change>(
  channel: string,
  wholeFrom: string,
  merge: KeptPush<Whole, Change>['merge'],
): KeptPush<Whole, Change> => ({ kind: 'push', channel, wholeFrom, merge })
export const message = <T = void>(channel: string): Message<T> => ({ kind: 'message', channel })

/** For the few members that build their channel's one argument from what the page gives. */
export const built = <S extends Style, Serve extends AnyFunction, Args extends unknown[]>(
  { style, channel }: Request<S, Serve>,
  build: (...args: Args) => Parameters<Serve>[0],
): Request<S, (...args: Args) => ReturnType<Serve>, Serve> => ({ kind: 'request', style, channel, build })

/** What a page sees of a member. */
export type PageSide<M> =
  M extends Request<'wrapped', infer Call, infer _>
    ? (...args: Parameters<Call>) => Promise<IpcResult<Awaited<ReturnType<Call>>>>
    : M extends Request<Style, infer Call, infer _>
      ? (...args: Parameters<Call>) => Promise<Awaited<ReturnType<Call>>>
      : M extends KeptPush<infer Whole, infer _>
        ? (callback: (whole: Whole) => void) => () => void
        : M extends Push<infer T> & { lasting: true }
          ? (callback: (payload: T) => void) => void
          : M extends Push<infer T>
            ? (callback: (payload: T) => void) => () => void
            : M extends Message<infer T>
              ? (payload: T) => void
              : M
export type BridgeObjects<T> = { readonly [O in keyof T]: { readonly [K in keyof T[O]]: PageSide<T[O][K]> } }
