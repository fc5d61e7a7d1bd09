import { useEffect, useRef, useState } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import { ErrorState } from '../../../ui/kit/states'
import { PlaybackLoadingOverlay } from '../../../ui/progress/playback-loading-overlay'

interface PageVeilProps {
  /** The task is read; nothing can be done before. */
  isLoading: boolean
  /** Timeline and first picture are on their way. */
  isPreparing: boolean
  hasFailed: boolean
  onRetry: (quietly: boolean) => void
}

/** Lies over the page while it opens, once in its life, and for as long as there is no task to edit. */
export function PageVeil({ isLoading, isPreparing, hasFailed, onRetry }: PageVeilProps) {
  const isOpen = isLoading || isPreparing
  const wasOpen = useRef(false)
  const [isDone, setDone] = useState(false)
  useEffect(() => {
    if (isOpen) wasOpen.current = true
    else if (wasOpen.current) setDone(true)
  }, [isOpen])

  if (hasFailed)
    return (
      <div className="mix-edit-page-loading" data-testid="mix-edit-load-failed">
        <ErrorState className="mix-edit-page__failure" onRetry={onRetry} />
      </div>
    )
  return (
    <PlaybackLoadingOverlay
      open={isLoading || (isPreparing && !isDone)}
      className={classNames('mix-edit-page-loading', !isLoading && 'pointer-events-none')}
    />
  )
}
