import { useEffect, useMemo, useReducer } from 'react'
import type { Bridge } from '../../../bridge/objects'
import { formatAppErrorMessage } from '../../../common/errors'
import type { UpdateCheckResult } from '../../../common/records/core'
import { translate } from '../../i18n/translate'
import { useLatest } from '../../ui/use-latest'
import { type FoundUpdate, NO_UPDATE, normalizeUpdateMode, reduceUpdate } from './update-state'

type Payload = { version: unknown; content: unknown; mode: unknown; ready?: boolean }

function toFoundUpdate({ version, content, mode, ready }: Payload): FoundUpdate {
  const isMac = (window as Partial<Bridge>).api?.platform === 'darwin'
  return {
    version: String(version ?? ''),
    content: Array.isArray(content) ? content.map(String) : [],
    mode: normalizeUpdateMode(mode, isMac),
    ready,
  }
}

const newerVersionOf = ({ updateAvailable, remoteVersion, ...check }: UpdateCheckResult): FoundUpdate | undefined =>
  updateAvailable && remoteVersion ? toFoundUpdate({ ...check, version: remoteVersion }) : undefined

/** Looks for a newer version once, follows the updater, and carries out what the user decides. */
export function useAppUpdate() {
  const [state, dispatch] = useReducer(reduceUpdate, NO_UPDATE)
  const latest = useLatest(state)

  useEffect(() => {
    const { appUpdate }: Partial<Bridge> = window
    if (!appUpdate) return
    const stops = [
      appUpdate.onReady((update) => dispatch({ type: 'found', found: toFoundUpdate({ ...update, ready: true }) })),
      appUpdate.onProgress((progress) => dispatch({ type: 'progressed', progress })),
      appUpdate.onError(({ message, retryable }) =>
        dispatch({ type: 'failed', error: message || translate('appUpdate.failed'), retryable }),
      ),
    ]
    appUpdate.check().then(
      (answer) => {
        const found = answer.ok && newerVersionOf(answer.data)
        if (found) dispatch({ type: 'found', found })
        if (!answer.ok) console.info('[appUpdate] check failed:', answer.error)
      },
      (failure) => console.warn('[appUpdate] check threw:', failure),
    )
    return () => {
      for (const stop of stops) stop()
    }
  }, [])

  const operations = useMemo(() => {
    const install = async (fallback: boolean) => {
      dispatch({ type: 'install-began' })
      try {
        const answer = await window.appUpdate.install({ fallback })
        if (answer.ok) dispatch({ type: 'install-accepted', mode: answer.mode })
        else
          dispatch({
            ...answer,
            type: 'failed',
            error: answer.error || translate('appUpdate.failed'),
            fallbackAvailable: answer.fallbackAvailable ?? false,
          })
      } catch (failure) {
        dispatch({ type: 'failed', error: formatAppErrorMessage(failure) })
      }
    }
    const checkAgain = async () => {
      dispatch({ type: 'retry-began' })
      try {
        const answer = await window.appUpdate.retry()
        const found = answer.ok && newerVersionOf(answer.data)
        if (found) dispatch({ type: 'retry-found', found })
        else dispatch({ type: 'failed', error: (!answer.ok && answer.error) || translate('appUpdate.checkFailed') })
      } catch (failure) {
        dispatch({ type: 'failed', error: formatAppErrorMessage(failure) })
      }
    }
    return {
      install,
      retry() {
        const { update } = latest.current
        return update?.ready && update.mode !== 'nsis' ? install(false) : checkAgain()
      },
      postpone: () => dispatch({ type: 'postponed' }),
    }
  }, [latest])

  return { state, ...operations }
}
