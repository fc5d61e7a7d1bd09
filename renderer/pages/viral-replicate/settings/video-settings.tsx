/*
 * Gathers ratio, resolution and audio in one popover, with a summary of the current choice on its
 * button. The form's store holds the state: a click writes one field, and the subscription renders
 * the new choice. Ratios are a fixed list, while resolutions follow the model's prices. The length
 * in the summary comes from the reference video and cannot be changed here.
 */
import { SlidersHorizontal } from 'lucide-react'
import type { ReactNode } from 'react'
import { clamp } from '../../../../common/numbers'
import type { CloneModel } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { SOURCE_VIDEO_MAX_SECONDS, SOURCE_VIDEO_MIN_SECONDS } from '../../../library/asset-picker/asset-kinds'
import { classNames } from '../../../ui/kit/class-names'
import { useStore } from '../../../ui/store'
import {
  AI_FILM_RATIOS,
  type AiFilmRatio,
  type ReplicateForm,
  type ReplicateFormState,
} from '../document/replicate-form'
import { ratioLabel, resolutionLabel } from './labels'
import { PickerButton } from './picker-button'
import './video-settings.css'

/**
 * These have the same shape as a model's prices, so the resolution group draws both in the same
 * way.
 */
const USUAL_RESOLUTIONS: CloneModel['prices'] = ['480P', '720P', '1080P'].map((resolution) => ({
  resolution,
  supported: 1,
}))

/** Of the small frame that stands for a ratio. */
const FRAMES: Readonly<Record<AiFilmRatio, readonly [width: number, height: number]>> = {
  adaptive: [10, 14],
  '21:9': [21, 9],
  '16:9': [18, 10],
  '4:3': [16, 12],
  '1:1': [13, 13],
  '3:4': [11, 14],
  '9:16': [9, 16],
}

/**
 * Whatever is neither 480P nor 720P gets the uhd label, so 1080P does too.
 */
const qualityKey = (resolution: string) =>
  resolution === '480P' ? 'aiFilm.settings.sd' : resolution === '720P' ? 'aiFilm.settings.hd' : 'aiFilm.settings.uhd'

/**
 * Rounds first and clamps afterwards, so the text stays within the bounds for reference videos.
 * Without a source it starts from 0, which the clamp lifts to the minimum.
 */
const shownSeconds = ({ source }: ReplicateFormState): number =>
  clamp(Math.round(source?.durationSec ?? 0), SOURCE_VIDEO_MIN_SECONDS, SOURCE_VIDEO_MAX_SECONDS)

/**
 * The content takes no close function, so the popover stays open and several settings can be
 * changed in one go.
 */
export function VideoSettings({ form, model }: { form: ReplicateForm; model: CloneModel | undefined }) {
  const { t } = useI18n()
  // Subscribes to the whole form state, because the summary also needs the source.
  const state = useStore(form.store, (now) => now)
  const { ratio, resolution, audio } = state
  // A missing model and a model with empty prices both lead to the usual list, so the group is not
  // left empty.
  const resolutions = model?.prices.length ? model.prices : USUAL_RESOLUTIONS
  return (
    <PickerButton
      label={t('aiFilm.settings.label')}
      value={[ratioLabel(ratio), resolutionLabel(resolution), `${shownSeconds(state)}s`].join(' · ')}
      icon={<SlidersHorizontal className="i" />}
      menuLabel={t('aiFilm.settings.label')}
      align="end"
    >
      {() => (
        <div className="video-settings">
          <ChoiceGroup title={t('aiFilm.settings.ratio')}>
            {AI_FILM_RATIOS.map((choice) => (
              <Choice key={choice} chosen={choice === ratio} onChoose={() => form.set({ ratio: choice })}>
                <i style={{ width: FRAMES[choice][0], height: FRAMES[choice][1] }} />
                {choice === 'adaptive' ? t('aiFilm.ratio.adaptive') : choice}
              </Choice>
            ))}
          </ChoiceGroup>
          <ChoiceGroup title={t('aiFilm.settings.resolution')}>
            {resolutions.map(({ resolution: choice, supported }) => (
              <Choice
                key={choice}
                chosen={choice === resolution}
                unsupported={supported !== 1}
                onChoose={() => form.set({ resolution: choice })}
              >
                {t(qualityKey(choice))} {resolutionLabel(choice)}
              </Choice>
            ))}
          </ChoiceGroup>
          <ChoiceGroup title={t('aiFilm.settings.audio')}>
            <Choice chosen={audio} onChoose={() => form.set({ audio: true })}>
              {t('aiFilm.settings.withAudio')}
            </Choice>
            <Choice chosen={!audio} onChoose={() => form.set({ audio: false })}>
              {t('aiFilm.settings.muted')}
            </Choice>
          </ChoiceGroup>
        </div>
      )}
    </PickerButton>
  )
}

/**
 * A fieldset with a legend gives the buttons inside a shared name for assistive technology.
 */
const ChoiceGroup = ({ title, children }: { title: string; children: ReactNode }) => (
  <fieldset>
    <legend>{title}</legend>
    <div>{children}</div>
  </fieldset>
)

interface ChoiceProps {
  chosen: boolean
  /**
   * Left out for ratios and audio, which are not limited by the model.
   */
  unsupported?: boolean
  onChoose: () => void
  children: ReactNode
}

/**
 * An unsupported choice stays visible but disabled, with the reason as its tooltip. A disabled
 * button fires no click, so such a resolution cannot reach the form from here.
 */
function Choice({ chosen, unsupported = false, onChoose, children }: ChoiceProps) {
  const { t } = useI18n()
  return (
    <button
      type="button"
      className={classNames(chosen && 'is-active')}
      aria-pressed={chosen}
      disabled={unsupported}
      title={unsupported ? t('aiFilm.settings.unsupported') : undefined}
      onClick={onChoose}
    >
      {children}
    </button>
  )
}
