import { Mic } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { IconButton } from '../../../ui/kit/button'
import { TextArea } from '../../../ui/kit/text-fields'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import './prompt-field.css'
import type { ReplicateForm } from '../document/replicate-form'

const PROMPT_MAX = 4000

export function PromptField({ form }: { form: ReplicateForm }) {
  const { t } = useI18n()
  const { toast } = useToast()
  const prompt = useStore(form.store, (state) => state.prompt)
  return (
    <div className="prompt-field">
      <TextArea
        className="scroll"
        rows={4}
        maxLength={PROMPT_MAX}
        placeholder={t('aiFilm.prompt.placeholder')}
        aria-label={t('aiFilm.prompt.placeholder')}
        value={prompt}
        onChange={(event) => form.set({ prompt: event.target.value })}
      />
      <footer>
        <span className="num">{`${prompt.length} / ${PROMPT_MAX}`}</span>
        <IconButton label={t('aiFilm.prompt.voiceInput')} onClick={() => toast(t('aiFilm.toast.voiceInputSoon'))}>
          <Mic className="i" />
        </IconButton>
      </footer>
    </div>
  )
}
