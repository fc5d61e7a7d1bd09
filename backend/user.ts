import type { AccountInfo } from '../common/records/account'
import { phoneNumber, portrait } from './auth'
import { notAllowed, notNow } from './base/refusal'
import { type Call, type Family, members } from './base/routes'
import { storageUse } from './drive/projects'
import { closeEnterprise, dropUser, ownerOnly } from './team'

const PHONE_PROOF_MINUTES = 10

/** Takes over a phone number that the caller has just proved to own. */
function takePhone({ service, input, user }: Call, scene: 'bind' | 'rebind_new') {
  const phone = phoneNumber(input.text('phone'))
  service.sms.check(scene, phone, input.text('code'))
  if (service.state.users.find((other) => other.phone === phone && other !== user))
    throw notNow('该手机号已绑定其他账号')
  service.state.users.update(user, { phone })
  return { phone }
}

export const user: Family = {
  'GET /api/user/info': members(({ service, user }): AccountInfo => {
    const enterprise = service.state.enterprises.get(user.enterpriseId)
    const team = service.state.users.where((member) => member.enterpriseId === user.enterpriseId)
    return {
      members: team.map((member) => ({
        userId: member.id,
        userType: member.userType,
        status: member.status,
        ...portrait(member),
      })),
      currentUserId: user.id,
      currentUserType: user.userType,
      enterpriseId: user.enterpriseId,
      enterpriseCode: enterprise?.code,
      enterpriseName: enterprise?.name,
      ...storageUse(service.state, user.enterpriseId),
    }
  }),

  'POST /api/user/update': members(({ service, input, user }) => {
    const { enterprises, users } = service.state
    const enterprise = enterprises.get(user.enterpriseId)
    if (enterprise && input.fields.enterpriseName !== undefined) {
      ownerOnly(user)
      enterprises.update(enterprise, { name: input.required('enterpriseName', '请输入企业名称').slice(0, 64) })
    }
    if (input.fields.nickname !== undefined) users.update(user, { nickname: input.text('nickname').slice(0, 32) })
    return { nickname: user.nickname, enterpriseName: enterprise?.name }
  }),

  'POST /api/user/bind-phone': members((call) => {
    if (call.user.phone) throw notNow('已绑定手机号，请使用换绑')
    return takePhone(call, 'bind')
  }),

  'POST /api/user/rebind-phone/verify-old': members(({ service, input, user }) => {
    service.sms.check('rebind_old', user.phone, input.text('code'))
    service.state.users.update(user, { rebindUntil: Date.now() + PHONE_PROOF_MINUTES * 60_000 })
  }),

  'POST /api/user/rebind-phone': members((call) => {
    if ((call.user.rebindUntil ?? 0) < Date.now()) throw notNow('请先验证原手机号')
    const answer = takePhone(call, 'rebind_new')
    call.service.state.users.update(call.user, { rebindUntil: undefined })
    return answer
  }),

  'POST /api/user/leave': members(({ service, user }) => {
    if (user.userType === 1) throw notAllowed('主账号不能退出企业')
    dropUser(service, user)
  }),

  'POST /api/user/cancel-account': members(async ({ service, input, user }) => {
    ownerOnly(user)
    if (user.phone) service.sms.check('cancel', user.phone, input.text('code'))
    await closeEnterprise(service, user.enterpriseId)
  }),
}
