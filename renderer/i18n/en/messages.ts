import type { I18nKey } from '../zh/messages'
import { account } from './account'
import { aiFilm } from './ai-film'
import { aiImage } from './ai-image'
import { aiTools } from './ai-tools'
import { appDialogs } from './app-dialogs'
import { audioLibrary } from './audio-library'
import { cloudDrive } from './cloud-drive'
import { easyMix } from './easy-mix'
import { easyMixPreview } from './easy-mix-preview'
import { easyMixTools } from './easy-mix-tools'
import { home } from './home'
import { inspector } from './inspector'
import { materialLibrary } from './material-library'
import { mixEdit } from './mix-edit'
import { mixPreview } from './mix-preview'
import { mixSettings } from './mix-settings'
import { playback } from './playback'
import { rewrite } from './rewrite'
import { scriptAssistant } from './script-assistant'
import { shell } from './shell'
import { timeline } from './timeline'
import { timelineTracks } from './timeline-tracks'
import { voiceClone } from './voice-clone'

export const EN_MESSAGES: Partial<Record<I18nKey, string>> = {
  ...account,
  ...aiFilm,
  ...aiImage,
  ...aiTools,
  ...appDialogs,
  ...audioLibrary,
  ...cloudDrive,
  ...easyMix,
  ...easyMixPreview,
  ...easyMixTools,
  ...home,
  ...inspector,
  ...materialLibrary,
  ...mixEdit,
  ...mixPreview,
  ...mixSettings,
  ...playback,
  ...rewrite,
  ...scriptAssistant,
  ...shell,
  ...timeline,
  ...timelineTracks,
  ...voiceClone,
}
