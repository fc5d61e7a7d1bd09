// What films still need before they can be made.
import type { TaskShot } from '../../../../common/records/remix'
import { isShotScriptEmpty } from '../../../model/new-project/shots'
import type { EasyMixSelection } from './records'

export interface EasyMixReadiness {
  materials: boolean
  script: boolean
  voice: boolean
}

export const READINESS_TEXTS = {
  materials: 'stepReadiness.missingMaterials',
  script: 'stepReadiness.missingScript',
  voice: 'stepReadiness.missingVoice',
} as const

export const hasMaterials = ({ localByShot }: Pick<EasyMixSelection, 'localByShot'>): boolean =>
  Object.values(localByShot).some((videos) => videos.length > 0)

export const easyMixReadiness = (shots: readonly TaskShot[], selection: EasyMixSelection): EasyMixReadiness => ({
  materials: hasMaterials(selection),
  script: shots.some((shot) => !isShotScriptEmpty(shot)),
  voice: selection.selectedVoiceIds.length + selection.selectedCloneVoiceIds.length > 0,
})

export const missingReadinessItems = (readiness: EasyMixReadiness): (keyof EasyMixReadiness)[] =>
  (['materials', 'script', 'voice'] as const).filter((item) => !readiness[item])
