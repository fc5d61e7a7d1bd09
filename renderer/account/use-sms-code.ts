import { useEffect, useState } from 'react'
import type { SmsScene } from '../../common/records/account'
import { useAuth } from './auth-provider'
import { useSubmit } from './use-submit'

const WAIT_SECONDS = 60

/** Sends codes for one purpose, and counts the seconds until the next one may be asked for. */
export function useSmsCode(scene: SmsScene) {
  const { sendSms } = useAuth()
  const { submit } = useSubmit()
  const [secondsLeft, setSecondsLeft] = useState(0)
  useEffect(() => {
    if (!secondsLeft) return
    const timer = window.setTimeout(() => setSecondsLeft(secondsLeft - 1), 1000)
    return () => window.clearTimeout(timer)
  }, [secondsLeft])
  /** Without a phone the code goes to the account's own. */
  const send = (sentMessage: string, phone?: string) =>
    submit(async () => {
      await sendSms({ scene, phone })
      setSecondsLeft(WAIT_SECONDS)
    }, sentMessage)
  return { secondsLeft, send }
}
