import type { CSSProperties } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import { Modal } from '../../ui/kit/modal'
import './app-update-dialog.css'
import type { UpdateInfo, UpdateState } from './update-state'
import { canInstall, installHint, installLabel, progressPercent, progressTitle, showsProgress } from './update-texts'
import { useAppUpdate } from './use-app-update'

export function AppUpdateDialog() {
  const { t, fromChinese } = useI18n()
  const { state, install, retry, postpone } = useAppUpdate()
  const { update, open, busy, error, fallbackOffered, retryAllowed } = state
  if (!update) return null
  return (
    <Modal
      open={open}
      title={t('appUpdate.title')}
      width="440px"
      className="app-update-modal"
      closable={false}
      footer={
        <div className="app-update__buttons">
          {fallbackOffered && (
            <Button variant="secondary" disabled={busy} onClick={() => install(true)}>
              {t('appUpdate.fallbackDmg')}
            </Button>
          )}
          <Button variant="secondary" disabled={busy} onClick={postpone}>
            {t('appUpdate.later')}
          </Button>
          {error === null ? (
            <Button disabled={!canInstall(update, state)} busy={busy} onClick={() => install(false)}>
              {t(installLabel(update, state))}
            </Button>
          ) : (
            <Button disabled={busy || !retryAllowed} onClick={retry}>
              {t(update.ready ? 'appUpdate.retryInstall' : 'appUpdate.retryDownload')}
            </Button>
          )}
        </div>
      }
    >
      <div className="app-update">
        {showsProgress(update, state) && <UpdateProgress update={update} state={state} />}
        <p>
          {t('appUpdate.newVersionPrefix')} <strong>{update.version}</strong> {t('appUpdate.newVersionSuffix')}
        </p>
        <ReleaseNotes lines={update.content.map(fromChinese)} />
        <p className="app-update__hint">{t(installHint(update, state))}</p>
        {error !== null && (
          <div className="app-update__error" role="alert">
            <p>{fromChinese(error)}</p>
            <p>{t(fallbackOffered ? 'appUpdate.dmgFallbackHint' : 'appUpdate.installFailedHint')}</p>
          </div>
        )}
      </div>
    </Modal>
  )
}

function ReleaseNotes({ lines }: { lines: string[] }) {
  const { t } = useI18n()
  if (!lines.length) return <p className="app-update__hint">{t('appUpdate.noNotes')}</p>
  return (
    <ol className="app-update__notes scroll">
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a version never change places
        <li key={index}>{line}</li>
      ))}
    </ol>
  )
}

function UpdateProgress({ update, state }: { update: UpdateInfo; state: UpdateState }) {
  const { t } = useI18n()
  const percent = progressPercent(state)
  const title = t(progressTitle(update, state))
  return (
    <div className="app-update__progress" role="status">
      <strong>{title}</strong>
      <div
        className={classNames('bar app-update__bar', percent === undefined && 'is-unknown')}
        role="progressbar"
        aria-label={title}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
      >
        <i style={{ width: `${percent ?? 33}%` } as CSSProperties} />
      </div>
      <small className="num">
        {percent === undefined ? t('appUpdate.backgroundDownloadHint') : t('appUpdate.downloadingPercent', { percent })}
      </small>
    </div>
  )
}
