import { randomInt, randomUUID } from 'node:crypto'
import type { InviteState } from '../common/records/account'
import { HtmlPage } from './base/page'
import { badArgument, missing, notAllowed, notNow } from './base/refusal'
import { type Call, everyone, type Family, members } from './base/routes'
import type { Invitation, Service } from './base/service'
import type { User } from './base/state'
import type { Table } from './base/store'
import { openDrive } from './drive/projects'

const MOST_SUB_ACCOUNTS = 10
const QUOTA_BYTES = 100 * 1024 ** 3

export function openEnterprise({ state }: Service, owner: Partial<User> & { enterpriseName?: string }): User {
  const { enterpriseName = '', ...known } = owner
  const code = `Q${randomInt(100_000, 1_000_000)}`
  const enterprise = state.enterprises.add({
    code,
    name: enterpriseName,
    quotaBytes: QUOTA_BYTES,
    sharedCatalogId: 0,
  })
  openDrive(state, enterprise.id)
  const nickname = known.phone ? `用户${known.phone.slice(-4)}` : (known.wechat?.nickname ?? '')
  return state.users.add({ phone: '', nickname, ...known, enterpriseId: enterprise.id, userType: 1, status: 1 })
}

export function ownerOnly(user: User, refusal = '仅主账号可以进行此操作'): void {
  if (user.userType !== 1) throw notAllowed(refusal)
}

const enabledSubs = ({ state }: Service, enterpriseId: number) =>
  state.users.where((user) => user.enterpriseId === enterpriseId && user.userType === 2 && user.status === 1).length

function subAccount({ service, input, user }: Call): User {
  ownerOnly(user)
  const sub = service.state.users.get(input.id('id'))
  if (sub?.enterpriseId !== user.enterpriseId || sub.userType !== 2) throw missing('成员不存在')
  return sub
}

export function dropUser({ state }: Service, user: User): void {
  state.logins.remove(state.logins.where((login) => login.userId === user.id))
  state.users.remove([user])
}

/** The end of an enterprise: its members, records, documents and objects go with it. */
export async function closeEnterprise(service: Service, enterpriseId: number): Promise<void> {
  const { state, store, objects } = service
  for (const user of state.users.where((member) => member.enterpriseId === enterpriseId)) dropUser(service, user)
  for (const table of Object.values(state) as unknown as Table<{ id: number; enterpriseId?: number }>[])
    table.remove(table.where((row) => row.enterpriseId === enterpriseId))
  state.enterprises.remove(state.enterprises.where(({ id }) => id === enterpriseId))
  await store.removeDocuments(String(enterpriseId))
  await objects.removeTeam(enterpriseId)
}

export const team: Family = {
  'GET /api/user/sub/invite-qrcode': members(({ service, user }) => {
    ownerOnly(user)
    const invitation: Invitation = { enterpriseId: user.enterpriseId, state: { status: 'waiting' } }
    const qrUrl = `${service.origin}/join?invitation=${service.invitations.issue(invitation)}`
    service.log(`Invitation to a team, to be opened in a browser: ${qrUrl}`)
    return { qrUrl, pollUuid: service.invitationPolls.issue(invitation) }
  }),

  'GET /api/user/sub/invite-poll': members(({ service, input, user }): InviteState => {
    const invitation = service.invitationPolls.look(input.text('pollUuid'))
    if (invitation?.enterpriseId !== user.enterpriseId)
      return { status: 'expired', message: '二维码已过期，请重新获取' }
    return invitation.state
  }),

  'GET /join': everyone(({ service, input }) => {
    const invitation = input.text('invitation')
    if (!service.invitations.look(invitation)) return new HtmlPage('加入团队', '<p>邀请已过期，请重新获取二维码</p>')
    return new HtmlPage(
      '加入团队',
      `<p>确认授权后加入团队</p>
      <form><input name="nickname" required maxlength="32" placeholder="昵称"> <button>确认加入</button></form>
      <script>
        document.forms[0].onsubmit = async (event) => {
          event.preventDefault()
          const body = JSON.stringify({ invitation: ${JSON.stringify(invitation)}, nickname: event.target.nickname.value })
          const answer = await fetch('/join', { method: 'POST', body })
          document.querySelector('main').textContent = (await answer.json()).msg
        }
      </script>`,
    )
  }),

  'POST /join': everyone(({ service, input }) => {
    const nickname = input.required('nickname', '请填写昵称').slice(0, 32)
    const invitation = service.invitations.take(input.text('invitation'))
    if (!invitation) throw notNow('邀请已过期，请重新获取二维码')
    const { enterpriseId } = invitation
    if (enabledSubs(service, enterpriseId) >= MOST_SUB_ACCOUNTS) {
      invitation.state = { status: 'error', message: '启用中的子账号已达上限' }
      throw notNow('启用中的子账号已达上限')
    }
    const wechat = { id: randomUUID(), nickname, boundAt: Date.now() }
    const user = service.state.users.add({ enterpriseId, userType: 2, status: 1, phone: '', nickname, wechat })
    invitation.state = { status: 'success', message: `${nickname}已加入团队` }
    service.log(`${nickname} joined a team as user ${user.id}; login by user id with the secret ${service.loginSecret}`)
  }),

  'POST /api/user/sub/update': members((call) => {
    const { service, input } = call
    const sub = subAccount(call)
    const status = input.number('status')
    if (status === undefined)
      return void service.state.users.update(sub, { nickname: input.text('nickname').slice(0, 32) })
    if (status !== 0 && status !== 1) throw badArgument()
    if (status === 1 && sub.status === 0 && enabledSubs(service, sub.enterpriseId) >= MOST_SUB_ACCOUNTS)
      throw notNow(`启用中的子账号已达上限（最多${MOST_SUB_ACCOUNTS}个）`)
    service.state.users.update(sub, { status })
    const { logins } = service.state
    if (status === 0) logins.remove(logins.where((login) => login.userId === sub.id))
  }),

  'POST /api/user/sub/delete': members((call) => dropUser(call.service, subAccount(call))),
}
