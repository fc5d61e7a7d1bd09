import { useEffect } from 'react'
import { useI18n } from '../i18n/locale'
import { type OtherVersion, UNSAVED_WORK_EVENT, type UnsavedWorkNews } from '../shell/page-events'
import { useToast } from '../ui/toast/toast'
import { useLatest } from '../ui/use-latest'

const TONES = { restored: 'success', kept: 'info', lost: 'error' } as const
const TIME = { month: 'numeric', day: 'numeric', hour: '2-digit', minute: '2-digit' } as const

/** Tells what became of work that could not be saved at once, and offers the other version of an open task. */
export function useUnsavedWorkNews(): void {
  const { t, locale } = useI18n()
  const { toast } = useToast()
  const texts = useLatest({ t, locale, toast })
  useEffect(() => {
    /** Of the task that was opened last: one for each of its documents that has two versions. */
    let offered: OtherVersion[] = []
    const offer = (version: OtherVersion) => {
      const { t, locale, toast } = texts.current
      const { taskId, kind, keptAt } = version
      offered = [...offered.filter((other) => other.taskId === taskId && other.kind !== kind), version]
      const versions = offered
      // The page of one of the documents may be closed by now; that one is offered again when it opens.
      const exchange = () =>
        Promise.any(versions.map((other) => other.exchange())).catch(() =>
          toast(t('workbench.unsavedWork.exchangeFailed'), { tone: 'error' }),
        )
      const drop = () => Promise.all(versions.map((other) => other.drop()))
      toast(t('workbench.unsavedWork.other', { time: new Date(keptAt).toLocaleString(locale, TIME) }), {
        tone: 'info',
        actions: [
          { label: t('workbench.unsavedWork.exchange'), run: exchange },
          { label: t('workbench.unsavedWork.drop'), run: drop },
        ],
      })
    }
    const tell = (event: Event) => {
      const news = (event as CustomEvent<UnsavedWorkNews>).detail
      if (news.fate === 'other') offer(news)
      else texts.current.toast(texts.current.t(`workbench.unsavedWork.${news.fate}`), { tone: TONES[news.fate] })
    }
    window.addEventListener(UNSAVED_WORK_EVENT, tell)
    return () => window.removeEventListener(UNSAVED_WORK_EVENT, tell)
  }, [texts])
}
