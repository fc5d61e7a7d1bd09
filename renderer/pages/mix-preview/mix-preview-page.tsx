import { useEffect } from 'react'
import type { MixProject } from '../../../common/records/mix-project'
import { useI18n } from '../../i18n/locale'
import type { EditMaterialRequest } from '../../shell/material-focus'
import type { VoiceDubbingProgress, VoiceRequest } from '../../shell/preview-tab'
import { ComingSoon } from '../coming-soon'

export interface MixPreviewPageProps {
  pageKey: string
  timelineProject?: MixProject
  remixTaskId?: number
  /** The variants are made anew whenever it changes. */
  previewGeneration?: number
  initialVariantCount?: number
  /** Id of an aspect preset. */
  initialExportRatio?: string
  voiceRequest?: VoiceRequest
  onVoiceDubbingProgress: (progress: VoiceDubbingProgress) => void
  /** After every generation. */
  onVariantsReady: () => void
  onGoHome: () => void
  onNavigate: (key: string) => void
  onEditMaterial: (request: EditMaterialRequest) => void
}

export function MixPreviewPage({ previewGeneration = 0, onVariantsReady }: MixPreviewPageProps) {
  const { t } = useI18n()
  // biome-ignore lint/correctness/useExhaustiveDependencies: every generation is reported
  useEffect(onVariantsReady, [previewGeneration, onVariantsReady])
  return <ComingSoon title={t('pageTitle.mixPreview')} purpose="comingSoon.mixPreview" />
}
