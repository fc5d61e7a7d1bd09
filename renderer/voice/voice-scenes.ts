import { type TtsVoice, type TtsVoiceCatalog, VOICE_SCENE_NAMES } from '../../common/records/voice'
import { fromChinese } from '../i18n/translate'

export const VOICE_SCENE_CODES: readonly number[] = Object.keys(VOICE_SCENE_NAMES).map(Number)
/** The filter that lets every scene pass. */
export const ALL_VOICE_SCENES = null
/** Short videos: this tab stands right behind "all". */
export const PREFERRED_VOICE_SCENE = 6

type SceneFilter = number | null | undefined

export const voiceSceneName = (code: number): string => VOICE_SCENE_NAMES[code] ?? `场景${code}`

export function voiceSceneCodes({ scene, scenes }: Pick<TtsVoice, 'scene' | 'scenes'>): number[] {
  if (scenes?.length) return [...scenes]
  return scene > 0 ? [scene] : []
}

export function voiceSceneNames(voice: TtsVoice): string[] {
  if (voice.sceneNames?.length) return [...voice.sceneNames]
  const names = (voice.sceneName ?? '').split(/[、,]/).map((name) => name.trim())
  const filled = names.filter(Boolean)
  return filled.length > 0 ? filled : voiceSceneCodes(voice).map(voiceSceneName)
}

export const voiceInScene = (voice: TtsVoice, code: SceneFilter): boolean =>
  typeof code !== 'number' || voiceSceneCodes(voice).includes(code)

export function voiceSceneLabel(voice: TtsVoice, code?: SceneFilter): string {
  const names = voiceSceneNames(voice)
  if (names.length === 0) return '未分类'
  if (typeof code === 'number') return names[voiceSceneCodes(voice).indexOf(code)] ?? voiceSceneName(code)
  return names.length > 2 ? `${names.slice(0, 2).join('、')}等${names.length}类` : names.join('、')
}

export function voiceMetaLabel(voice: TtsVoice, code?: SceneFilter): string {
  const known = voice.languages?.filter(Boolean) ?? []
  const languages = (known.length ? known : ['中文']).map((name) => fromChinese(name)).join('·')
  const isKnown = typeof code === 'number' && voiceSceneCodes(voice).length <= 1
  return isKnown ? languages : `${languages} · ${fromChinese(voiceSceneLabel(voice, code))}`
}

export function filterVoices(
  voices: readonly TtsVoice[],
  { sceneCode, query = '' }: { sceneCode?: SceneFilter; query?: string },
): TtsVoice[] {
  const wanted = query.trim().toLowerCase()
  return voices.filter((voice) => {
    const texts = [voice.voiceName, ...(voice.languages ?? []), ...voiceSceneNames(voice)]
    const shown = texts.map((text) => fromChinese(text))
    return voiceInScene(voice, sceneCode) && shown.some((text) => text.toLowerCase().includes(wanted))
  })
}

export interface VoiceSceneTab {
  /** Null shows all voices. */
  id: number | null
  label: string
}

/** A tab for each scene that has voices: the preferred one first, then the known ones, then all others. */
export function buildVoiceSceneTabs(
  scenes: TtsVoiceCatalog['scenes'],
  voices: readonly TtsVoice[],
  { preferredSceneCode }: { preferredSceneCode?: number } = {},
): VoiceSceneTab[] {
  const names = new Map(scenes.map(({ scene, sceneName }) => [scene, sceneName]))
  const present = new Set(voices.flatMap(voiceSceneCodes))
  const ordered = new Set([preferredSceneCode, ...VOICE_SCENE_CODES, ...present])
  const codes = [...ordered].filter((code) => code !== undefined && present.has(code)) as number[]
  return [
    { id: ALL_VOICE_SCENES, label: '全部' },
    ...codes.map((id) => ({ id, label: names.get(id) ?? voiceSceneName(id) })),
  ]
}
