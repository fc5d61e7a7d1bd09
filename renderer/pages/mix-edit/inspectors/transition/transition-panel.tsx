import { useEffect, useState } from 'react'
import type {
  ClipTransition,
  MixProject,
  StoryboardSlot,
  TransitionType,
} from '../../../../../common/records/mix-project'
import {
  DEFAULT_TRANSITION_SECONDS,
  TRANSITION_DURATION_PRESETS,
  TRANSITION_PRESETS,
} from '../../../../../common/transitions'
import { useI18n } from '../../../../i18n/locale'
import { compareClips, slotsOf } from '../../../../model/document/lookup'
import { useStore } from '../../../../ui/store'
import type { EditorSession } from '../../session/editor-session'
import { useKeptInSight } from '../use-kept-in-sight'
import './transition-panel.css'

const GLYPHS: Readonly<Record<TransitionType, string>> = {
  fade: '◐',
  fadeblack: '◑',
  dissolve: '❋',
  wipeleft: '⇤',
  slideleft: '⇠',
  slideup: '⇡',
  circleopen: '◉',
  pixelize: '▦',
}

interface Target {
  slot: StoryboardSlot
  /** From 1. */
  index: number
}

/** The first slot follows nothing. */
const targetsOf = (project: MixProject | undefined): Target[] =>
  project
    ? [...slotsOf(project)]
        .sort(compareClips)
        .map((slot, place) => ({ slot, index: place + 1 }))
        .slice(1)
    : []

/** How a slot follows the one before it. */
export function TransitionPanel({ session }: { session: EditorSession }) {
  const { t } = useI18n()
  const project = useStore(session.shown, ({ snapshot }) => snapshot?.project)
  const targets = targetsOf(project)
  const [chosenId, setChosenId] = useState<string>()
  const selectedId = project?.activeSelection?.selectedClipId
  const isTarget = targets.some((target) => target.slot.id === selectedId)
  // A slot that is selected on the timeline is the one that is meant here.
  useEffect(() => {
    if (isTarget) setChosenId(selectedId)
  }, [isTarget, selectedId])
  const [usualSeconds, setUsualSeconds] = useState(DEFAULT_TRANSITION_SECONDS)
  const slot = (targets.find((target) => target.slot.id === chosenId) ?? targets[0])?.slot
  const chips = useKeptInSight<HTMLDivElement>(slot?.id, '[aria-pressed="true"]')
  const seconds = slot?.transition?.durationSeconds ?? usualSeconds

  const apply = (transition?: ClipTransition) => {
    if (slot) session.orders.send('storyboardTransitionRequest', { clipId: slot.id, transition })
  }
  const chooseSeconds = (durationSeconds: number) => {
    setUsualSeconds(durationSeconds)
    if (slot?.transition) apply({ type: slot.transition.type, durationSeconds })
  }
  const card = (type: TransitionType | undefined, glyph: string, label: string) => (
    <button
      key={label}
      type="button"
      aria-pressed={slot?.transition?.type === type}
      data-testid={`mix-transition-preset-${type ?? 'none'}`}
      onClick={() => apply(type && { type, durationSeconds: seconds })}
    >
      <i>{glyph}</i>
      {label}
    </button>
  )
  return (
    <div className="mix-transitions scroll" data-testid="mix-transition-panel">
      <h3>{t('transitionPanel.targetStoryboard')}</h3>
      {targets.length === 0 ? (
        <p>{t('transitionPanel.needTwoStoryboards')}</p>
      ) : (
        <div
          ref={chips}
          className="mix-transitions__chips mix-transitions__slots scroll"
          data-testid="mix-transition-storyboards"
        >
          {targets.map((target) => (
            <button
              key={target.slot.id}
              type="button"
              aria-pressed={target.slot === slot}
              data-testid={`mix-transition-storyboard-${target.index}`}
              onClick={() => setChosenId(target.slot.id)}
            >
              {t('transitionPanel.storyboardIndex', { index: target.index })}
              {target.slot.transition && t('transitionPanel.hasTransition')}
            </button>
          ))}
        </div>
      )}
      <h3>{t('transitionPanel.duration')}</h3>
      <div className="mix-transitions__chips">
        {TRANSITION_DURATION_PRESETS.map((preset) => (
          <button
            key={preset}
            type="button"
            className="num"
            aria-pressed={Math.abs(preset - seconds) < 0.001}
            onClick={() => chooseSeconds(preset)}
          >
            {preset.toFixed(1)}s
          </button>
        ))}
      </div>
      {slot ? (
        <div className="mix-transitions__cards" data-testid="mix-transition-presets">
          {card(undefined, '∅', t('transition.none'))}
          {TRANSITION_PRESETS.map(({ type, labelKey }) => card(type, GLYPHS[type], t(labelKey)))}
        </div>
      ) : (
        <p>{t('transitionPanel.pickStoryboardFirst')}</p>
      )}
    </div>
  )
}
