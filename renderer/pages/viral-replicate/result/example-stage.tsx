/*
 * Shows a muted sample film in a loop, if an address for it is set, beside a short text and a
 * button that fills the form. The form's store decides about the button: it needs `onTry` and a
 * form without a source. Playing is asked for by `autoPlay` and once more when the film can play;
 * a refusal is swallowed, so the film just stands still.
 */
import { useI18n } from '../../../i18n/locale'
import { REPLICATE_EXAMPLE_URL } from '../../../shell/site-settings'
import { Button } from '../../../ui/kit/button'
import { useStore } from '../../../ui/store'
import type { ReplicateForm } from '../document/replicate-form'
import { FilmFrame } from '../players/film-frame'
import './example-stage.css'

interface ExampleStageProps {
  form: ReplicateForm
  /** Fills a form without a video with a sample, where there is one. */
  onTry?: () => void
}

/** What the tool can do, and a way to see it do that. */
export function ExampleStage({ form, onTry }: ExampleStageProps) {
  const { t } = useI18n()
  // While something is being fetched the button is disabled, so a second click can't start the
  // sample again.
  const busy = useStore(form.store, (state) => state.fetching !== null)
  // With a source in the form the button is gone, so the sample can't take its place from here.
  const hasSource = useStore(form.store, (state) => state.source !== null)
  return (
    <div className="replicate-stage film-example">
      {REPLICATE_EXAMPLE_URL && (
        <FilmFrame className="film-example__frame" src={REPLICATE_EXAMPLE_URL} playing>
          <video
            className="film-example__film"
            src={REPLICATE_EXAMPLE_URL}
            autoPlay
            loop
            muted
            playsInline
            disablePictureInPicture
            disableRemotePlayback
            onCanPlay={(event) => void event.currentTarget.play().catch(() => {})}
            onContextMenu={(event) => event.preventDefault()}
          />
        </FilmFrame>
      )}
      <div className="film-example__text">
        <b>{t('aiFilm.example.title')}</b>
        <p>{t('aiFilm.example.desc')}</p>
        {onTry && !hasSource && (
          <Button variant="soft" size="sm" busy={busy} disabled={busy} onClick={onTry}>
            {t('aiFilm.example.try')}
          </Button>
        )}
      </div>
    </div>
  )
}
