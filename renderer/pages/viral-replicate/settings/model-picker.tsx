/*
 * Lets the user pick the video model for the next task from a list that opens from a button. The
 * list and the current model come from outside, and a click writes the chosen code into the form.
 * With no list yet, a built-in entry keeps both the button and the menu filled.
 */
import { Check } from 'lucide-react'
import type { CloneModel } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { DEFAULT_MODEL_CODE, type ReplicateForm } from '../document/replicate-form'
import './model-picker.css'
import { PickerButton } from './picker-button'
import type { VideoModels } from './use-video-models'

/**
 * It carries the default model code, so picking it before the list has loaded still writes a
 * usable choice into the form. Its empty prices name no resolutions.
 */
const DEFAULT_MODEL: CloneModel = {
  name: '万相3.0',
  modelCode: DEFAULT_MODEL_CODE,
  providerCode: 'bailian',
  prices: [],
}

/**
 * The name test ignores case and allows spaces, so "Wan 3.0" and "wan3" both match. The default
 * model is matched by its code, since its name here holds no "wan".
 */
const isNew = ({ name, modelCode }: CloneModel): boolean => /wan\s*3/i.test(name) || modelCode === DEFAULT_MODEL_CODE
const isFast = ({ name }: CloneModel): boolean => /fast/i.test(name)

/**
 * Opening the menu while the list is empty calls load again, which gives another try after a
 * failed first load.
 */
export function ModelPicker({ form, models, model, load }: VideoModels & { form: ReplicateForm }) {
  const { t } = useI18n()
  const choices = models.length ? models : [DEFAULT_MODEL]
  const chosen = model ?? DEFAULT_MODEL
  return (
    <PickerButton
      label={t('aiFilm.model.label')}
      value={chosen.name}
      icon={<ModelBarsIcon height={15} />}
      menuLabel={t('aiFilm.model.pickAria')}
      align="start"
      onOpen={() => models.length || void load()}
    >
      {(close) => (
        <div className="menu model-list" role="listbox" aria-label={t('aiFilm.model.pickAria')}>
          {choices.map((choice) => (
            <button
              key={choice.modelCode}
              type="button"
              role="option"
              aria-selected={choice.modelCode === chosen.modelCode}
              className={classNames(choice.modelCode === chosen.modelCode && 'is-selected')}
              onClick={() => {
                // Just the code is written here. The effect in useVideoModels then replaces a
                // resolution that the new model does not support.
                form.set({ modelCode: choice.modelCode })
                close()
              }}
            >
              <ModelBarsIcon height={18} />
              <span>
                <b>
                  {choice.name}
                  {isNew(choice) && <em className="tag tag--run">NEW</em>}
                </b>
                <small>{t(isFast(choice) ? 'aiFilm.model.hintFast' : 'aiFilm.model.hintBalanced')}</small>
              </span>
              {choice.modelCode === chosen.modelCode && (
                <span className="end">
                  <Check className="i i-14" />
                </span>
              )}
            </button>
          ))}
        </div>
      )}
    </PickerButton>
  )
}

const ModelBarsIcon = ({ height }: { height: number }) => (
  <svg viewBox="0 0 14 23" height={height} width={(height * 14) / 23} fill="currentColor" aria-hidden="true">
    <rect x="0" y="9" width="2.6" height="8" rx="1.3" />
    <rect x="3.8" y="3" width="2.6" height="17" rx="1.3" />
    <rect x="7.6" y="0" width="2.6" height="23" rx="1.3" />
    <rect x="11.4" y="7" width="2.6" height="10" rx="1.3" />
  </svg>
)
