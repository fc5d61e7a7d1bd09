import { type FormEvent, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { Modal, ModalFooter } from '../../ui/kit/modal'
import { TextInput } from '../../ui/kit/text-fields'
import { useEscape } from '../../ui/kit/use-escape'
import { useToast } from '../../ui/toast/toast'
import { useAuth } from '../auth-provider'
import type { LoginActions } from './login-actions'

const CLICKS = 5
const WITHIN_MS = 3000

/** The way in for the maker's support: behind several quick clicks on an unseen spot, by user id and secret. */
export function DirectLogin({ login }: { login: LoginActions }) {
  const [open, setOpen] = useState(false)
  const clicks = useRef<number[]>([])
  const countClick = () => {
    const now = Date.now()
    clicks.current = [...clicks.current.filter((time) => now - time < WITHIN_MS), now]
    if (clicks.current.length < CLICKS) return
    clicks.current = []
    setOpen(true)
  }
  return (
    <>
      <button type="button" className="login__hotspot" tabIndex={-1} aria-hidden="true" onClick={countClick} />
      {open && <DirectLoginDialog login={login} onClose={() => setOpen(false)} />}
    </>
  )
}

function DirectLoginDialog({ login, onClose }: { login: LoginActions; onClose: () => void }) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { loginByUserId } = useAuth()
  const [id, setId] = useState('')
  const [secret, setSecret] = useState('')
  const close = login.busy ? undefined : onClose
  useEscape(onClose, !login.busy)

  const logIn = async (event?: FormEvent) => {
    event?.preventDefault()
    if (!login.mayLogIn()) return
    if (!(Number(id) > 0 && secret.trim())) return toast(t('login.userNotFound'))
    const done = await login.logIn(
      () => loginByUserId(Number(id), secret.trim()),
      (failure) => failure || t('login.userNotFound'),
    )
    if (done) onClose()
  }
  return (
    <Modal
      open
      title={t('login.directLogin')}
      width="360px"
      closeOnBackdrop={false}
      onClose={close}
      footer={
        <ModalFooter
          confirmLabel={t(login.busy ? 'login.signingIn' : 'login.signIn')}
          confirmDisabled={login.busy}
          onCancel={close}
          onConfirm={logIn}
        />
      }
    >
      <form className="login__direct" onSubmit={logIn}>
        <TextInput
          fullWidth
          autoFocus
          inputMode="numeric"
          autoComplete="off"
          placeholder={t('login.userIdPlaceholder')}
          aria-label={t('login.userIdPlaceholder')}
          disabled={login.busy}
          value={id}
          onChange={(event) => setId(event.target.value.replace(/\D/g, ''))}
        />
        <TextInput
          fullWidth
          type="password"
          autoComplete="off"
          placeholder={t('login.secretPlaceholder')}
          aria-label={t('login.secretPlaceholder')}
          disabled={login.busy}
          value={secret}
          onChange={(event) => setSecret(event.target.value)}
        />
        <button type="submit" hidden />
      </form>
    </Modal>
  )
}
