import { Plus, Undo2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { useStore } from '../../ui/store'
import type { PagePlayers } from './players/use-page-players'
import { ModelPicker } from './settings/model-picker'
import type { VideoModels } from './settings/use-video-models'
import { VideoSettings } from './settings/video-settings'
import { SlotRow } from './slots/slot-row'
import { SourceArea } from './source/source-area'
import './form-column.css'
import type { ReplicateForm } from './document/replicate-form'
import type { SlotKind } from './document/slots'
import { PromptField } from './form/prompt-field'

interface FormColumnProps {
  form: ReplicateForm
  players: PagePlayers
  videoModels: VideoModels
  onChoose: (kind: SlotKind) => void
  onFetch: () => void
  onNew: () => void
  /** Stays at the foot. */
  children: ReactNode
}

/** Everything that the next film is made from. */
export function FormColumn({ form, players, videoModels, onChoose, onFetch, onNew, children }: FormColumnProps) {
  const { t } = useI18n()
  const hasAside = useStore(form.store, ({ aside }) => aside !== null)
  return (
    <section className="replicate-form">
      <div className="replicate-form__scroll scroll">
        <header className="replicate-form__head">
          <h1>{t('aiFilm.hero.title')}</h1>
          <Button variant="soft" size="sm" onClick={onNew}>
            <Plus className="i i-14" />
            {t('aiFilm.new')}
          </Button>
          <p>{t('aiFilm.hero.desc')}</p>
        </header>
        <SlotRow form={form} onChoose={onChoose} />
        <SourceArea form={form} players={players} onChoose={() => onChoose('source')} onFetch={onFetch} />
        <PromptField form={form} />
        <div className="replicate-form__pickers">
          <ModelPicker form={form} {...videoModels} />
          <VideoSettings form={form} model={videoModels.model} />
        </div>
      </div>
      <footer className="replicate-form__foot">
        {hasAside && (
          <button type="button" className="link" onClick={() => form.restore()}>
            <Undo2 className="i i-14" />
            {t('aiFilm.restore')}
          </button>
        )}
        {children}
      </footer>
    </section>
  )
}
