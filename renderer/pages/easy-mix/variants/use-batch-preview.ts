import { useMemo } from 'react'
import type { EasyMixBatchPreview } from '../mounts'

const nothing = () => {}

export function useEasyMixBatchPreview(_pageKey?: string): EasyMixBatchPreview {
  return useMemo(
    () => ({
      previewLoading: false,
      previewItems: [],
      exporting: false,
      exportProgress: 0,
      exportStatusText: '',
      exportFolderPath: '',
      exportOverlayOpen: false,
      mixVoiceVolume: 50,
      mixBgmVolume: 50,
      mixVoiceSpeed: null,
      lastPreviewFingerprint: '',
      runPreview: async () => {},
      abortPreviewWork: nothing,
      handleExportSelectedClick: nothing,
      handleExportCancel: nothing,
      handleOpenExportFolder: nothing,
      clearExportFolderPath: nothing,
      setMixVoiceVolume: nothing,
      setMixBgmVolume: nothing,
      setMixVoiceSpeed: nothing,
      markLeaving: nothing,
    }),
    [],
  )
}
