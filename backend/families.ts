import { auth } from './auth'
import type { Family } from './base/routes'
import type { Service } from './base/service'
import { clone } from './clone'
import { resumeClones } from './clone/replicas'
import { cloud } from './cloud'
import { watchForgottenUploads } from './drive/forgotten-uploads'
import { feedback, releases } from './feedback'
import { resumeImages } from './image/pictures'
import { imageGen } from './image-gen'
import { models } from './models'
import { moderation } from './moderation'
import { music, openMusic } from './music'
import { remix } from './remix'
import { resumeRecognition } from './remix/tasks'
import { resumeRewrites, rewrites } from './rewrites'
import { riskWords } from './risk-words'
import { openFilms } from './sample/linked-films'
import { openStickers, stickers } from './stickers'
import { team } from './team'
import { openVoices, resumeSpeech, tts } from './tts'
import { user } from './user'
import { resumeCloning, userVoice } from './user-voice'
import { watermark } from './watermark'
import { wechat } from './wechat'

/** Every path that the service answers. */
export const FAMILIES: Family[] = [
  auth,
  wechat,
  user,
  team,
  moderation,
  feedback,
  releases,
  cloud,
  music,
  stickers,
  userVoice,
  riskWords,
  tts,
  remix,
  rewrites,
  clone,
  watermark,
  imageGen,
  models,
]

/** What families do when the service starts: offer things that are made on demand, go on with interrupted work. */
export const STARTS: ((service: Service) => void)[] = [
  openMusic,
  openStickers,
  openVoices,
  resumeCloning,
  resumeSpeech,
  resumeRecognition,
  resumeRewrites,
  resumeClones,
  resumeImages,
  openFilms,
  watchForgottenUploads,
]
