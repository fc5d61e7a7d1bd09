import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { FramedPicture, PictureModal } from '../results/picture-modal'
import { ResultsMessage } from '../results/results-message'
import { useImageTasks } from '../results/use-image-tasks'
import { useSaveResults } from '../results/use-save-results'
import type { AiImageSubmitRequest } from '../submit-request'
import { DeleteResultDialog } from './delete-result-dialog'
import { GalleryHead } from './gallery-head'
import { GalleryPager } from './gallery-pager'
import { type CardAction, ReplaceResultCard } from './replace-result-card'
import { ReplaceResultEditModal } from './replace-result-edit-modal'
import './replace-result-gallery.css'
import { type ReplaceResultEntry, toReplaceResultEntries } from './result-entries'

const RESULT_PAGE_SIZE = 24
/** As many as a usual window shows. */
const FIRST_CARDS = 9

export interface ReplaceResultGalleryProps {
  refreshKey: number
  onReuse: (task: ImageGenTask) => void
  onRequestSubmit: (request: AiImageSubmitRequest) => void
  /** New tasks exist. */
  onRefresh: () => void
  /** A way to begin, shown while there are no results. */
  example: ReactNode
}

export function ReplaceResultGallery(props: ReplaceResultGalleryProps) {
  const { refreshKey, onReuse, onRequestSubmit, onRefresh, example } = props
  const { t } = useI18n()
  const { toast } = useToast()
  const [page, setPage] = useState(1)
  const { list, error, loading, reload } = useImageTasks({ genType: 4, page, pageSize: RESULT_PAGE_SIZE, refreshKey })
  const entries = useMemo(() => toReplaceResultEntries(list?.tasks ?? []), [list])
  const total = list?.total ?? 0
  const pages = Math.max(1, Math.ceil(total / RESULT_PAGE_SIZE))
  const saves = useSaveResults()
  /** What is chosen for download; nothing outside that mode. */
  const [selected, setSelected] = useState<ReadonlySet<string>>()
  const [opened, setOpened] = useState<{
    action: 'view' | 'compare' | 'modify' | 'remove'
    entry: ReplaceResultEntry
  }>()
  const close = () => setOpened(undefined)
  const scroller = useRef<HTMLDivElement>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: both bring other pictures
  useEffect(() => {
    scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })
  }, [page, refreshKey])
  useEffect(() => {
    if (refreshKey) setPage(1)
  }, [refreshKey])
  useEffect(() => {
    if (list && page > pages) setPage(pages)
  }, [list, page, pages])

  const save = (chosen: readonly ReplaceResultEntry[]) =>
    saves.saveResults(chosen.map(({ task, result }) => ({ taskId: task.id, index: result.index })))
  const act = useLatest((action: CardAction, entry: ReplaceResultEntry) => {
    if (action === 'select') {
      const others = [...(selected ?? [])].filter((key) => key !== entry.key)
      setSelected(new Set(others.length === selected?.size ? [...others, entry.key] : others))
    } else if (action === 'download') void save([entry])
    else if (action !== 'reuse') setOpened({ action, entry })
    else if (entry.task.inputImageKeys?.length) onReuse(entry.task)
    else toast(t('aiImage.err.noSource'), { tone: 'error' })
  })
  const onAction = useCallback((action: CardAction, entry: ReplaceResultEntry) => act.current(action, entry), [act])

  return (
    <section className="ai-results" aria-label={t('aiImage.results')}>
      <GalleryHead
        total={total}
        entries={entries}
        selected={selected}
        saving={saves.saving}
        onSelect={setSelected}
        onSave={async (chosen) => {
          if (await save(chosen)) setSelected(undefined)
        }}
      />
      <div className="replace-gallery scroll" ref={scroller}>
        {entries.length ? (
          entries.map((entry, index) => (
            <ReplaceResultCard
              key={entry.key}
              entry={entry}
              isFirst={index < FIRST_CARDS}
              selected={selected?.has(entry.key)}
              onAction={onAction}
            />
          ))
        ) : (
          <ResultsMessage
            loading={!list || (loading && total > 0)}
            error={list ? '' : error}
            title={t('aiImage.gallery.empty')}
            hint={t('aiImage.gallery.emptyHint')}
            onRetry={reload}
            example={example}
          />
        )}
      </div>
      {total > 0 && (
        <GalleryPager
          page={page}
          pages={pages}
          total={total}
          pageSize={RESULT_PAGE_SIZE}
          loading={loading}
          onChange={(next) => {
            setPage(next)
            if (selected) setSelected(new Set())
          }}
        />
      )}
      {opened?.action === 'view' && (
        <PictureModal
          title={t('aiImage.result')}
          width="760px"
          onClose={close}
          footer={
            <Button busy={saves.saving} disabled={saves.saving} onClick={() => void save([opened.entry])}>
              {t('aiImage.downloadPicture')}
            </Button>
          }
        >
          <FramedPicture url={opened.entry.result.url} />
        </PictureModal>
      )}
      {opened?.action === 'compare' && (
        <PictureModal title={t('aiImage.compareTitle')} width="960px" onClose={close}>
          <div className="picture-pair">
            <FramedPicture
              label={t('aiImage.original')}
              url={opened.entry.task.inputImages?.[0]}
              missing={t('aiImage.originalGone')}
            />
            <FramedPicture
              label={t('aiImage.result')}
              url={opened.entry.result.url}
              missing={t('aiImage.noResultYet')}
            />
          </div>
        </PictureModal>
      )}
      {opened?.action === 'modify' && (
        <ReplaceResultEditModal
          entry={opened.entry}
          onClose={close}
          onRequestSubmit={onRequestSubmit}
          onDone={() => {
            close()
            onRefresh()
          }}
        />
      )}
      {opened?.action === 'remove' && (
        <DeleteResultDialog
          entry={opened.entry}
          onClose={close}
          onDeleted={() => {
            const isLast = entries.every(({ task }) => task.id === opened.entry.task.id)
            if (isLast && page > 1) setPage(page - 1)
            else void reload()
          }}
        />
      )}
    </section>
  )
}
