// What variants still need before they can be made.
import type { TaskShot } from '../../../../common/records/remix'
import { translate } from '../../../i18n/translate'
import { isShotScriptEmpty } from '../../../model/new-project/shots'
import type { EasyMixSelection } from './records'
import { shotVoiceTexts } from './shot-texts'

export type ReadinessItem = 'materials' | 'script' | 'voice'
export type EasyMixReadiness = Record<ReadinessItem, boolean>
export const READINESS_ITEMS: readonly ReadinessItem[] = ['materials', 'script', 'voice']

const READINESS_TEXTS = {
  materials: 'stepReadiness.missingMaterials',
  script: 'stepReadiness.missingScript',
  voice: 'stepReadiness.missingVoice',
} as const

/** Videos of the drive or of this machine. */
export const hasMaterials = ({ localByShot }: Pick<EasyMixSelection, 'localByShot'>): boolean =>
  Object.values(localByShot).some((videos) => videos.length > 0)

export const easyMixReadiness = (shots: readonly TaskShot[], selection: EasyMixSelection): EasyMixReadiness => ({
  materials: hasMaterials(selection) || shots.some(({ shotId }) => selection.useOriginalVideoByShot[shotId]),
  script: shots.some((shot) => !isShotScriptEmpty(shot)),
  voice: selection.selectedVoiceIds.length + selection.selectedCloneVoiceIds.length > 0,
})

export const missingReadinessItems = (readiness: EasyMixReadiness): ReadinessItem[] =>
  READINESS_ITEMS.filter((item) => !readiness[item])

export const countSilentShots = (shots: readonly TaskShot[]): number =>
  shots.filter((shot) => !shotVoiceTexts(shot).length).length

/** Of these items, what is still to be done, in a sentence; empty when nothing is. */
export function missingText(readiness: EasyMixReadiness, silentShots: number, items: readonly ReadinessItem[]): string {
  const missing = missingReadinessItems(readiness).filter((item) => items.includes(item))
  const separator = translate('easyMix.toast.listSeparator')
  const names = missing.map((item) => translate(READINESS_TEXTS[item])).join(separator)
  if (names) return translate('easyMix.toast.completeFirst', { items: names })
  return silentShots > 0 && items.includes('script')
    ? translate('easyMix.toast.missingScript', { count: silentShots })
    : ''
}
