import { ImageOff } from 'lucide-react'
import type { ImageGenResult } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import './result-picture.css'
import { isFailedResult, isReadyResult } from './task-results'

export interface ResultPictureProps {
  result: ImageGenResult
  ratio: string
  title?: string
  /** In sight from the start: loaded without waiting for the layout. */
  isFirst?: boolean
  /** Given while the picture can be chosen. */
  pressed?: boolean
  onPress: () => void
}

/** The picture, or how far it is. */
export function ResultPicture({ result, ratio, title, isFirst = false, pressed, onPress }: ResultPictureProps) {
  const { t } = useI18n()
  const isReady = isReadyResult(result)
  const isFailed = isFailedResult(result)
  const state = t(isFailed ? 'aiImage.status.failed' : 'aiImage.generatingPicture')
  return (
    <button
      type="button"
      className="result-picture"
      data-state={isReady ? 'ready' : isFailed ? 'failed' : 'waiting'}
      style={{ aspectRatio: ratio }}
      title={isReady ? (title ?? t('aiImage.viewLarge')) : state}
      aria-label={isReady ? (title ?? t('aiImage.viewLarge')) : state}
      aria-pressed={pressed}
      disabled={!isReady}
      onClick={onPress}
    >
      {isReady ? (
        <img src={result.url} alt="" loading={isFirst ? 'eager' : 'lazy'} decoding="async" draggable={false} />
      ) : (
        <>
          {isFailed ? <ImageOff className="i i-24" /> : <DotsSpinner />}
          {state}
        </>
      )}
    </button>
  )
}
