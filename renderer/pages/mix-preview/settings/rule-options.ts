/*
 * Lists the rows of switches and checks as data, so that a tab can draw them by mapping over a
 * list. The `key` of an option names the boolean its row reads and changes, and `labelKey` the
 * text shown beside it. Switches and checks are stored in separate records, and the type parameter
 * keeps an option of one kind out of the rows of the other.
 */
import type { I18nKey } from '../../../i18n/translate'
import type { CheckKey, SwitchKey } from './mix-rules'

export interface RuleOption<Key> {
  /**
   * Serves as React key in the main tab, so it must differ from the others in its list.
   */
  id: string
  key: Key
  labelKey: I18nKey
}

/** The rows of switches, tab by tab, as they are shown. */
export const TAB_SWITCHES: Record<'main' | 'subtitle', readonly RuleOption<SwitchKey>[]> = {
  main: [
    { id: '13:82', key: 'mainShuffle', labelKey: 'mixSettings.opt.shuffle' },
    { id: '13:87', key: 'mainSmartClip', labelKey: 'mixSettings.opt.smartClip' },
  ],
  subtitle: [
    { id: '13:393', key: 'subtitleFont', labelKey: 'mixSettings.opt.subtitleFont' },
    { id: '13:398', key: 'subtitleDecor', labelKey: 'mixSettings.opt.subtitleDecor' },
  ],
}

/**
 * These share the `checks` record with `MUSIC_CHECKS`. Code that sets all dedupe checks has to go
 * by this list, as going by the whole record would change the music too.
 */
export const RESTORE_CHECKS: readonly RuleOption<CheckKey>[] = [
  { id: '13:168', key: 'restoreRotate', labelKey: 'mixSettings.check.rotate' },
  { id: '13:171', key: 'restoreZoom', labelKey: 'mixSettings.check.zoom' },
  { id: '13:174', key: 'restoreMove', labelKey: 'mixSettings.check.move' },
  { id: '13:177', key: 'restoreSubtitlePosition', labelKey: 'mixSettings.check.subtitlePosition' },
  { id: '13:180', key: 'restoreIntro', labelKey: 'mixSettings.check.intro' },
  { id: '13:183', key: 'restoreSpeed', labelKey: 'mixSettings.check.speed' },
  { id: '13:186', key: 'restoreOutro', labelKey: 'mixSettings.check.outro' },
  { id: '13:189', key: 'restoreMask', labelKey: 'mixSettings.check.mask' },
]

export const MUSIC_CHECKS: readonly RuleOption<CheckKey>[] = [
  { id: '13:283', key: 'musicStartAtShot', labelKey: 'mixSettings.check.musicStartAtShot' },
  { id: '13:286', key: 'musicLoop', labelKey: 'mixSettings.check.musicLoop' },
]
