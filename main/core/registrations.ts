import { registerCloudDiskIpc } from '../cloud/drive/drive-ipc'
import { registerEasyMixIpc } from '../cloud/easy-mix/easy-mix-ipc'
import { registerImageGenIpc } from '../cloud/images/image-gen-ipc'
import { registerLibraryIpc } from '../cloud/library/library-ipc'
import { registerProductsIpc } from '../cloud/library/products-ipc'
import { registerStickerIpc } from '../cloud/library/sticker-ipc'
import { registerBackgroundTasksIpc } from '../cloud/queue/tasks-ipc'
import { registerAudioExtractIpc } from '../cloud/sound/audio-extract-ipc'
import { registerMusicUploadIpc } from '../cloud/sound/music-upload-ipc'
import { registerUserVoiceIpc } from '../cloud/sound/user-voice-ipc'
import { registerCompositionMediaProtocol } from '../media/local-media'
import { registerMaterialCoverIpc } from '../media/material-covers'
import { registerOssMediaBypass } from '../media/storage-headers'
import { registerTimelineRenderIpc } from '../media/timeline-ipc'
import { registerAppUpdateIpc } from '../update/app-update-ipc'
import { registerAppLogIpc } from './app-log-ipc'
import { registerAuthIpc } from './auth-ipc'
import type { Send } from './channels'
import type { RefreshCookies } from './cookie-refresh'
import { registerFeedbackIpc } from './feedback'
import { registerWindowIpc } from './window'

type Registration = (send: Send) => void

/** Brings the cookies that the link parser needs; undefined until there is one. */
export const ensureFreshDouyinCookie: RefreshCookies | undefined = undefined

/** One line for each group of handlers, in the order in which the start installs them. Groups to come stand as undefined. */
export const registrations: Record<string, Registration | undefined> = {
  registerAppLogIpc,
  registerCompositionMediaProtocol,
  registerOssMediaBypass: () => registerOssMediaBypass(),
  registerAuthIpc,
  registerFeedbackIpc,
  registerImageGenIpc,
  registerWindowIpc,
  registerCloudDiskIpc,
  registerAudioExtractIpc,
  registerSmartParseIpc: undefined,
  registerWatermarkIpc: undefined,
  registerRemakePipelineIpc: undefined,
  registerMusicUploadIpc,
  registerBackgroundTasksIpc,
  registerRemixIpc: undefined,
  registerRemixClipExportIpc: undefined,
  registerCloneIpc: undefined,
  registerRiskWordIpc: undefined,
  registerAiChatIpc: undefined,
  registerLibraryIpc,
  registerStickerIpc,
  registerProductsIpc,
  registerTimelineRenderIpc,
  registerMaterialCoverIpc,
  registerEasyMixIpc,
  registerUserVoiceIpc,
  registerAppUpdateIpc,
}
