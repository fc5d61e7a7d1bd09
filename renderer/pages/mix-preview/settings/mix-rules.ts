/*
 * Defines the settings of the random mix rules, their defaults and a way to copy them. Options are
 * grouped by kind, and the key types are derived from these groups, so an option added to a group
 * is accepted wherever its key type is used. Everything is plain data, which structuredClone in
 * copyMixSettings relies on: a function among the settings would make it throw.
 */
import { VOICE_CHOICES } from './choice-catalogues'

export type BackgroundMode = 'blur' | 'solid' | 'other' | 'custom'

export interface MixRulesSettings {
  radios: {
    /** How the main material plays. */
    mainMaterial: 'track' | 'mirror'
    /** Where the music comes from. */
    musicMode: 'button' | 'style'
  }
  switches: {
    mainShuffle: boolean
    mainSmartClip: boolean
    restoreEnabled: boolean
    subtitleFont: boolean
    subtitleDecor: boolean
    voiceEnabled: boolean
    backgroundEnabled: boolean
    effectEnabled: boolean
  }
  checks: {
    restoreRotate: boolean
    restoreZoom: boolean
    restoreMove: boolean
    restoreSubtitlePosition: boolean
    restoreIntro: boolean
    restoreSpeed: boolean
    restoreOutro: boolean
    restoreMask: boolean
    musicStartAtShot: boolean
    musicLoop: boolean
  }
  /** Lists hold ids of their catalogue, in the order chosen. */
  voiceIds: string[]
  /**
   * Chosen apart from the lists below it, which keep their ids whatever the mode is.
   */
  backgroundMode: BackgroundMode
  backgroundIds: string[]
  colorIds: string[]
  shotIds: string[]
  effectIds: string[]
  /** 0 to 100, as the strength of the effects. */
  musicWeight: number
  effectStrength: number
}

export type RadioKey = keyof MixRulesSettings['radios']
export type SwitchKey = keyof MixRulesSettings['switches']
export type CheckKey = keyof MixRulesSettings['checks']
/**
 * Names the fields that hold ids, so one component can serve every catalogue. A list counts as
 * fully selected when it is as long as its catalogue, so it must hold no id twice and none from
 * elsewhere.
 */
export type ChoiceList = 'voiceIds' | 'backgroundIds' | 'colorIds' | 'shotIds' | 'effectIds'
export type Share = 'musicWeight' | 'effectStrength'

/**
 * A function and not a constant, so that each caller gets records and lists of its own. The slice
 * also copies, leaving the catalogue untouched; it picks the first three voices, "13:463",
 * "13:465" and "13:467".
 */
export const createDefaultMixSettings = (): MixRulesSettings => ({
  radios: { mainMaterial: 'track', musicMode: 'button' },
  switches: {
    mainShuffle: false,
    mainSmartClip: false,
    restoreEnabled: false,
    subtitleFont: false,
    subtitleDecor: false,
    voiceEnabled: true,
    backgroundEnabled: true,
    effectEnabled: true,
  },
  checks: {
    restoreRotate: false,
    restoreZoom: false,
    restoreMove: false,
    restoreSubtitlePosition: false,
    restoreIntro: false,
    restoreSpeed: false,
    restoreOutro: false,
    restoreMask: false,
    musicStartAtShot: false,
    musicLoop: true,
  },
  voiceIds: VOICE_CHOICES.slice(0, 3),
  backgroundMode: 'blur',
  backgroundIds: [],
  colorIds: [],
  shotIds: ['1', '2'],
  effectIds: [],
  musicWeight: 50,
  effectStrength: 50,
})

/** Shares no record or list with the original. */
export const copyMixSettings = (settings: MixRulesSettings): MixRulesSettings => structuredClone(settings)
