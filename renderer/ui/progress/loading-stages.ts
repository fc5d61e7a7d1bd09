/*
 * Maps a percent to the text of a loading stage. Each list holds upper limits in rising order, and
 * `stageTextFor` takes the first stage whose limit is not yet passed.
 */
import { clamp } from '../../../common/numbers'
import type { I18nKey } from '../../i18n/translate'
import { translate } from '../../i18n/translate'

export interface LoadingStage {
  /** The last percent of the stage. */
  until: number
  textKey: I18nKey
}

/**
 * Closes each list below, so with them a percent up to 100 always finds a stage.
 */
const FINISHING: LoadingStage = { until: 100, textKey: 'aiLoading.finishing' }

/**
 * The order matters: the search stops at the first match, so a higher limit placed earlier would
 * hide those after it.
 */
export const AI_LOADING_STAGES: readonly LoadingStage[] = [
  { until: 15, textKey: 'aiLoading.engineStart' },
  { until: 32, textKey: 'aiLoading.understanding' },
  { until: 50, textKey: 'aiLoading.analyzing' },
  { until: 68, textKey: 'aiLoading.generating' },
  { until: 85, textKey: 'aiLoading.polishing' },
  { until: 98, textKey: 'aiLoading.almost' },
  FINISHING,
]

export const VIDEO_PARSE_LOADING_STAGES: readonly LoadingStage[] = [
  { until: 18, textKey: 'aiLoading.parsingVideo' },
  { until: 36, textKey: 'aiLoading.extractFrames' },
  { until: 54, textKey: 'aiLoading.analyzeVoice' },
  { until: 72, textKey: 'aiLoading.buildPlan' },
  { until: 90, textKey: 'aiLoading.organizeAssets' },
  FINISHING,
]

export const UPLOAD_LOADING_STAGES: readonly LoadingStage[] = [
  { until: 20, textKey: 'aiLoading.uploadPrepare' },
  { until: 45, textKey: 'aiLoading.uploadTransfer' },
  { until: 70, textKey: 'aiLoading.uploadVerify' },
  { until: 90, textKey: 'aiLoading.uploadWrite' },
  FINISHING,
]

export function stageTextFor(percent: number, stages: readonly LoadingStage[], label: string): string {
  // Limits are inclusive: among the default stages 15 still belongs to the first, 15.2 to the
  // second.
  const stage = stages.find(({ until }) => until >= clamp(percent, 0, 100))
  // The label is reached only with a list that is empty or ends below the percent.
  return stage ? translate(stage.textKey) : label
}
