import type { AccountInfo, AuthSession, TeamMember } from '../../../common/records/account'

export const session = (own: Partial<AuthSession> = {}): AuthSession => ({
  token: 't1',
  userId: 1,
  userType: 1,
  ...own,
})

export const owner = (own: Partial<TeamMember> = {}): TeamMember => ({
  userId: 1,
  userType: 1,
  status: 1,
  phone: '13800000001',
  nickname: '林小满',
  wechatBound: true,
  ...own,
})

export const sub = (userId: number, own: Partial<TeamMember> = {}): TeamMember => ({
  userId,
  userType: 2,
  status: 1,
  nickname: `成员${userId}`,
  ...own,
})

export const account = (own: Partial<AccountInfo> = {}): AccountInfo => ({
  members: [owner()],
  currentUserId: 1,
  currentUserType: 1,
  enterpriseName: '晨光',
  ...own,
})

export const ok = <Data>(data: Data) => ({ ok: true, data }) as const
export const refused = (error: string) => ({ ok: false, error }) as const
