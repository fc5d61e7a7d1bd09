/*
 * Shows the reference video in a player, or a panel for bringing one by link or from the drive.
 * The form's store decides between them: a player needs a source and no fetch under way. Both
 * views sit inside the same drop target, so a video can be dropped to fill the area or to replace
 * what is there. The larger preview is a modal beside them with its own open state.
 */
import { Plus, Replace } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { sourceVideoRange } from '../../../library/asset-picker/asset-kinds'
import { InspirePreviewModal } from '../../../playback/video-cover/preview-modal'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { TextInput } from '../../../ui/kit/text-fields'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { reasonOf } from '../document/ask'
import { dropOnSlot } from '../document/fill-slots'
import type { ReplicateForm } from '../document/replicate-form'
import { AiFilmPlayer } from '../players/ai-film-player'
import type { PagePlayers } from '../players/use-page-players'
import { useDropTarget } from '../slots/slot-card'
import './source-area.css'

interface SourceAreaProps {
  form: ReplicateForm
  /**
   * Shared with the rest of the page: the player gets its props for the source from here, and
   * opening the preview stops playback through it.
   */
  players: PagePlayers
  /** Opens the drive. */
  onChoose: () => void
  /** Fetches the video behind the link in the field. */
  onFetch: () => void
}

/** The reference video, or the ways to bring one. */
export function SourceArea({ form, players, onChoose, onFetch }: SourceAreaProps) {
  const { t } = useI18n()
  const { toastError } = useToast()
  // The player is keyed by this source's preview address, so another video mounts a new player and
  // carries over no state from the old one.
  const source = useStore(form.store, (state) => state.source)
  // While a link is fetched, the panel replaces the player even if a source exists, so the
  // progress can be seen.
  const fetching = useStore(form.store, (state) => state.fetching !== null)
  // The modal also requires a source, so it closes when the source goes away, even with this still
  // true.
  const [previewing, setPreviewing] = useState(false)
  // A failed drop is told in a toast, and nothing waits for the promise.
  const { isTarget, handlers } = useDropTarget(
    (data) =>
      void dropOnSlot(form, 'source', data).catch((failure) => toastError(reasonOf(failure, 'aiFilm.err.dropFailed'))),
  )
  return (
    <div className={classNames('source-area', isTarget && 'is-target')} {...handlers}>
      {source && !fetching ? (
        <AiFilmPlayer
          key={source.previewUrl}
          className="source-area__player"
          testId="ai-film-source"
          activityPageKey="home"
          src={source.previewUrl}
          {...players.of('source')}
          topRight={
            <button type="button" className="source-area__replace" onClick={onChoose}>
              <Replace className="i i-14" />
              {t('aiFilm.source.replace')}
            </button>
          }
          onExpand={() => {
            // Playback on the page stops before the modal opens, so the two do not run over each
            // other.
            players.stop()
            setPreviewing(true)
          }}
        />
      ) : (
        <LinkPanel form={form} onChoose={onChoose} onFetch={onFetch} />
      )}
      <InspirePreviewModal
        open={previewing && source !== null}
        src={source?.previewUrl ?? ''}
        title={t('aiFilm.source.title')}
        testId="ai-film-standalone-preview"
        onClose={() => setPreviewing(false)}
      />
    </div>
  )
}

/**
 * A click on the bare surface of the panel opens the drive; clicks on the field or the buttons
 * have another target and are left to them. In the field, Enter starts the fetch, except while an
 * input method is composing, where Enter confirms the text. Field and fetch button are disabled
 * during a fetch.
 */
function LinkPanel({ form, onChoose, onFetch }: Omit<SourceAreaProps, 'players'>) {
  const { t } = useI18n()
  const fetching = useStore(form.store, (state) => state.fetching !== null)
  // Kept in the form and not in local state, so the text outlives this panel when the player takes
  // its place.
  const linkText = useStore(form.store, (state) => state.linkText)
  // The permitted length, named in both the placeholder and the hint.
  const range = sourceVideoRange()
  const placeholder = t('aiFilm.source.linkPlaceholder', { range })
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the button inside does the same by keyboard
    <div className="source-links" onClick={({ target, currentTarget }) => target === currentTarget && onChoose()}>
      <div className="source-links__row">
        <TextInput
          placeholder={placeholder}
          aria-label={placeholder}
          value={linkText}
          disabled={fetching}
          onChange={(event) => form.set({ linkText: event.target.value })}
          onKeyDown={({ key, nativeEvent }) => key === 'Enter' && !nativeEvent.isComposing && onFetch()}
        />
        <Button variant="soft" busy={fetching} disabled={fetching} onClick={onFetch}>
          {t(fetching ? 'aiFilm.source.fetching' : 'aiFilm.source.fetch')}
        </Button>
      </div>
      <p className="source-links__or">{t('common.or')}</p>
      <button type="button" className="source-links__add" onClick={onChoose}>
        <Plus className="i i-18" />
        {t('aiFilm.source.add')}
        <small>{t('aiFilm.source.hint', { range })}</small>
      </button>
    </div>
  )
}
