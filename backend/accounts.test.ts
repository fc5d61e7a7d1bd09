import { afterAll, beforeAll, expect, test } from 'vitest'
import { Client, testBackends } from './test-client'

const backends = testBackends()
let owner: Client
beforeAll(async () => {
  owner = await backends.start()
})
afterAll(() => backends.end())

const code = (phone: string) => owner.backend.smsCode(phone)
const refusal = (line: string, body?: unknown, client = owner) =>
  client.call(line, body).then(
    () => 'accepted',
    (failure) => failure.message,
  )

async function invite(nickname: string): Promise<Client> {
  const { qrUrl, pollUuid } = await owner.call('GET /api/user/sub/invite-qrcode')
  const invitation = new URL(qrUrl).searchParams.get('invitation')
  expect((await owner.call(`GET /api/user/sub/invite-poll?pollUuid=${pollUuid}`)).status).toBe('waiting')
  await owner.call('POST /join', { invitation, nickname })
  expect((await owner.call(`GET /api/user/sub/invite-poll?pollUuid=${pollUuid}`)).status).toBe('success')
  const { members } = await owner.call('GET /api/user/info')
  const { userId } = members.at(-1)
  const guest = new Client(owner.backend)
  const secret = owner.backend.loginSecret
  guest.token = (await guest.call('POST /api/auth/login-by-user', { userId, secret })).token
  return guest
}

test('an SMS code serves once, for its phone and purpose', async () => {
  const phone = '13900000001'
  expect(await refusal('POST /api/auth/login', { phone, code: '000000' })).toBe('400 验证码错误')
  const login = await owner.logIn(phone)
  expect(login).toMatchObject({ userType: 1, phone, wechatBound: false, enterpriseName: '' })
  expect(await refusal('POST /api/auth/login', { phone, code: code(phone) })).toBe('400 验证码错误')
  expect(await refusal('POST /api/auth/sms/send', { scene: 'bind' }, new Client(owner.backend))).toMatch(/^401 /)
})

test('WeChat is bound and logs in through the page that the service shows', async () => {
  const scan = async () => {
    const { qrUrl } = await owner.call('GET /api/auth/wx/qrcode')
    const page = await (await fetch(qrUrl)).text()
    return /callback\?(code=[^"]+)"/.exec(page)?.[1]
  }
  await owner.call(`POST /api/auth/wx/bind?${await scan()}`)
  const query = await scan()
  const login = await owner.call(`GET /api/auth/wx/callback?${query}`)
  expect(login).toMatchObject({ phone: '13900000001', wechatBound: true })
  expect(await refusal(`GET /api/auth/wx/callback?${query}`)).toMatch(/^400 /)
})

test('the phone changes only after the old one is proved', async () => {
  const phone = '13900000002'
  await owner.call('POST /api/auth/sms/send', { scene: 'rebind_new', phone })
  const change = { phone, code: code(phone) }
  expect(await refusal('POST /api/user/rebind-phone', change)).toBe('409 请先验证原手机号')
  await owner.call('POST /api/auth/sms/send', { scene: 'rebind_old' })
  await owner.call('POST /api/user/rebind-phone/verify-old', { code: code('13900000001') })
  expect(await owner.call('POST /api/user/rebind-phone', change)).toEqual({ phone })
})

test('a guest joins the team, may do what members may, and is out when disabled', async () => {
  const guest = await invite('小李')
  const { currentUserId: id, currentUserType } = await guest.call('GET /api/user/info')
  expect(currentUserType).toBe(2)
  const ownersOnly: [string, unknown?][] = [
    ['POST /api/user/update', { enterpriseName: 'x' }],
    ['GET /api/user/sub/invite-qrcode'],
    ['POST /api/user/sub/update', { id, status: 1 }],
    ['POST /api/user/sub/delete', { id }],
    ['POST /api/user/cancel-account', {}],
  ]
  for (const [line, body] of ownersOnly) expect(await refusal(line, body, guest)).toMatch(/^430 /)

  await owner.call('POST /api/user/sub/update', { id, status: 0 })
  expect(await refusal('GET /api/user/info', undefined, guest)).toMatch(/^401 /)
  const secret = owner.backend.loginSecret
  expect(await refusal('POST /api/auth/login-by-user', { userId: id, secret })).toContain('账号已被禁用')
  const leaver = await invite('小王')
  await leaver.call('POST /api/user/leave', {})
  expect((await owner.call('GET /api/user/info')).members).toHaveLength(2)
})

test('cancelling needs the code and ends the enterprise with all its members', async () => {
  const guest = await invite('小张')
  expect(await refusal('POST /api/user/cancel-account', {})).toBe('400 验证码错误')
  await owner.call('POST /api/auth/sms/send', { scene: 'cancel' })
  await owner.call('POST /api/user/cancel-account', { code: code('13900000002') })
  for (const client of [owner, guest]) expect(await refusal('GET /api/user/info', undefined, client)).toMatch(/^401 /)
})

test('moderation gives one verdict for each text', async () => {
  await owner.logIn()
  const items = ['好', '含违规测试的话'].map((text, index) => ({ dataId: String(index), text }))
  const verdicts = await owner.call('POST /api/moderation/text', { scene: 'feedback.submit', items })
  expect(verdicts.map(({ pass }: { pass: boolean }) => pass)).toEqual([true, false])
})
