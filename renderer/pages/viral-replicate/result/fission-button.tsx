import { GalleryHorizontalEnd } from 'lucide-react'
import { useState } from 'react'
import type { CloneMixRequest } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { useToast } from '../../../ui/toast/toast'
import { useWorkbench } from '../../../workbench/workbench-provider'
import { reasonOf } from '../document/ask'

interface FissionButtonProps {
  /** The film as it is heard on the page. */
  film: CloneMixRequest | undefined
  onStart: () => void
}

/** Takes the finished film on into a task for many films, as the home page does with the video behind a link. */
export function FissionButton({ film, onStart }: FissionButtonProps) {
  const { t } = useI18n()
  const { toastError } = useToast()
  const { busy, runRemakeFromLocal } = useWorkbench()
  const [preparing, setPreparing] = useState(false)
  if (!film) return null

  const start = async () => {
    onStart()
    setPreparing(true)
    try {
      const made = await window.clone.exportMix({ ...film, passing: true })
      if (!made.cancelled) void runRemakeFromLocal(made.saved, film.filename)
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.download'))
    } finally {
      setPreparing(false)
    }
  }
  return (
    <Button
      variant="soft"
      size="sm"
      title={t('home.feature.viral-clone.desc')}
      busy={preparing}
      disabled={busy || preparing}
      onClick={() => void start()}
    >
      {!preparing && <GalleryHorizontalEnd className="i i-14" />}
      {t('home.inspire.side')}
    </Button>
  )
}
