/** How somebody is shown and reached. */
interface Portrait {
  phone?: string
  nickname?: string
  avatar?: string
  wxNickname?: string
  wxAvatar?: string
  wechatBound?: boolean
}

export interface AuthSession extends Portrait {
  token: string
  userId: number
  enterpriseId?: number
  enterpriseCode?: string
  /** 1 owner of the enterprise, 2 sub-account. */
  userType: 1 | 2
  enterpriseName?: string
}

export interface TeamMember extends Portrait {
  userId: number
  userType: 1 | 2
  /** 1 enabled, 0 disabled. */
  status: 0 | 1
}

export interface AccountInfo {
  members: TeamMember[]
  currentUserId: number
  currentUserType: 1 | 2
  enterpriseId?: number
  enterpriseCode?: string
  enterpriseName?: string
  usedBytes?: number
  quotaBytes?: number
}

export type SmsScene = 'login' | 'bind' | 'rebind_old' | 'rebind_new' | 'cancel'

export interface InviteState {
  /** "success", "expired", "error", or anything else while the invitation is open. */
  status: string
  message?: string
}
