import { useCallback, useEffect, useState } from 'react'
import { formatAppErrorMessage, toUserFacingErrorMessage } from '../../../common/errors'
import type { InviteState } from '../../../common/records/account'
import { useI18n } from '../../i18n/locale'
import { useLatest } from '../../ui/use-latest'
import { useAuth } from '../auth-provider'
import { useQuietRetry } from '../use-quiet-retry'

const POLL_PAUSE_MS = 2000

interface Invitation {
  qrUrl: string
  /** Empty while there is nothing to ask about. */
  pollUuid: string
  loading: boolean
  error: string
  hint: string
}

/** An invitation to the team, and what becomes of it. */
export function useInvitation(onJoined: (message: string) => void) {
  const { t } = useI18n()
  const { getSubInviteQrUrl, pollSubInvite } = useAuth()
  const waiting = t('team.invite.waitingScan')
  const [invitation, setInvitation] = useState<Invitation>({
    qrUrl: '',
    pollUuid: '',
    loading: true,
    error: '',
    hint: waiting,
  })
  const { qrUrl, pollUuid, loading } = invitation
  /** Why the last question went unanswered. */
  const [trouble, setTrouble] = useState('')

  const load = useCallback(
    async (quietly = false) => {
      if (!quietly) setInvitation((last) => ({ ...last, loading: true, error: '', hint: waiting }))
      try {
        const answer = await getSubInviteQrUrl()
        setInvitation({ ...answer, loading: false, error: '', hint: waiting })
      } catch (failure) {
        const error = formatAppErrorMessage(failure)
        setInvitation({ qrUrl: '', pollUuid: '', loading: false, error, hint: waiting })
      }
    },
    [getSubInviteQrUrl, waiting],
  )
  useEffect(() => void load(), [load])
  useQuietRetry(!qrUrl && !loading, load)

  /** Answers whether the invitation is still open. */
  const follow = ({ status, message }: InviteState): boolean => {
    if (message) setInvitation((last) => ({ ...last, hint: message }))
    const failed = status === 'expired' || status === 'error'
    if (!failed && status !== 'success') return true
    const error = failed ? message || t('team.toast.inviteFailed') : ''
    setInvitation((last) => ({ ...last, pollUuid: '', error }))
    if (!failed) onJoined(message || t('team.toast.memberJoined'))
    return false
  }
  const latestFollow = useLatest(follow)
  useEffect(() => {
    if (!pollUuid) return
    let timer: number | undefined
    let ended = false
    const poll = async () => {
      let failed = ''
      const answer = await pollSubInvite(pollUuid).catch((failure: unknown): InviteState => {
        failed = toUserFacingErrorMessage(failure)
        return { status: 'unknown' }
      })
      if (ended) return
      setTrouble(failed)
      if (latestFollow.current(answer)) timer = window.setTimeout(poll, POLL_PAUSE_MS)
    }
    void poll()
    return () => {
      ended = true
      window.clearTimeout(timer)
    }
  }, [pollUuid, pollSubInvite, latestFollow])
  return { ...invitation, hint: trouble || invitation.hint, load }
}
