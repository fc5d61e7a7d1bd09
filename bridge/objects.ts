import { aiChat } from './ai-chat'
import { api } from './api'
import { apiLog } from './api-log'
import { appLog } from './app-log'
import { appUpdate } from './app-update'
import { audioExtract } from './audio-extract'
import { auth } from './auth'
import { clone } from './clone'
import { cloud } from './cloud'
import { easyMix } from './easy-mix'
import { feedback } from './feedback'
import { imageGen } from './image-gen'
import { library } from './library'
import type { BridgeObjects } from './member'
import { musicUpload } from './music-upload'
import { products } from './products'
import { remake } from './remake'
import { remix } from './remix'
import { riskWords } from './risk-words'
import { smartParse } from './smart-parse'
import { sticker } from './sticker'
import { tasks } from './tasks'
import { timeline } from './timeline'
import { userVoice } from './user-voice'
import { watermark } from './watermark'

/** Every object whose members travel over a channel. Channel names are fixed: they show in error texts. */
export const objects = {
  api,
  appUpdate,
  auth,
  userVoice,
  apiLog,
  appLog,
  feedback,
  imageGen,
  remix,
  clone,
  riskWords,
  remake,
  musicUpload,
  tasks,
  watermark,
  audioExtract,
  smartParse,
  aiChat,
  cloud,
  library,
  sticker,
  products,
  timeline,
  easyMix,
}

/** What the bridge answers by itself, at once. */
export interface LocalObjects {
  /** The path of a dropped or picked file, or "". Never throws. */
  readonly desktopFiles: { pathForFile(file: unknown): string }
  readonly api: { readonly platform: string }
}

/** What pages find on `window`. */
export type Bridge = BridgeObjects<typeof objects> & LocalObjects
