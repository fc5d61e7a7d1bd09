import type { AnyRequest, Member } from '../bridge/member'
import { objects } from '../bridge/objects'
import { defaultError } from '../common/errors'
import { handle, isHandled } from './core/channels'

/** Requests of the bridge that nothing serves yet, by their names in the pages. */
export const unbuiltMembers = (): Map<string, AnyRequest> =>
  new Map(
    Object.entries(objects).flatMap(([object, members]) =>
      Object.entries<Member>(members).flatMap(([name, member]) =>
        member.kind === 'request' && !isHandled(member) ? [[`${object}.${name}`, member]] : [],
      ),
    ),
  )

/** Lets pages say what is missing, where the platform alone would say "no handler". */
export function refuseUnbuiltMembers(): void {
  for (const member of unbuiltMembers().values()) {
    // Two members may share a channel.
    if (isHandled(member)) continue
    const text = `该功能尚未开放：${member.channel}`
    handle(member, () => {
      if (member.style === 'record') return { ok: false, error: text }
      throw defaultError(text)
    })
  }
}
