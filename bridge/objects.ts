import { api, apiLog, appLog, appUpdate, feedback } from './app'
import { audioExtract, easyMix, library, musicUpload, products, sticker, tasks, userVoice } from './assets'
import { auth } from './auth'
import { cloud } from './cloud'
import { imageGen } from './image-gen'
import { aiChat, clone, remake, riskWords, smartParse, watermark } from './links'
import type { BridgeObjects } from './member'
import { remix } from './remix'
import { timeline } from './timeline'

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
