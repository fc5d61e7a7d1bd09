import { expect, test } from 'vitest'
import type { MixProject } from '../../../common/records/mix-project'
import { cloneProject } from '../document/clone'
import { clampEditVoiceMirrors } from '../edit-track/write-back'
import { projectForEditing } from '../reader/read-project'
import { ensureCompositeGroup, syncCompositeOverlays } from '../tracks/composite-group'
import { fixSubtitleOverlaps, repairSpeedSourceStarts } from '../tracks/repairs'
import { ensureStickerTracks, normalizeStickerTracks } from '../tracks/sticker-tracks'
import { fitSubtitlesToVoice } from '../tracks/subtitle-fit'
import { ensureTextTracks, regroupTextTracks } from '../tracks/text-groups'
import { normalizeTrackLayout, orderVideoTracks, renameLegacyBgmTracks } from '../tracks/track-layout'
import { ensureDefaultVoiceGroup } from '../tracks/voice-groups'
import { deepFreeze } from './freeze'
import { findViolations } from './invariants'
import { randomProject } from './random-project'

const PASSES: Record<string, (project: MixProject) => void> = {
  clampEditVoiceMirrors,
  ensureDefaultVoiceGroup,
  ensureStickerTracks,
  ensureTextTracks,
  fitSubtitlesToVoice,
  fixSubtitleOverlaps,
  normalizeStickerTracks,
  normalizeTrackLayout,
  orderVideoTracks,
  renameLegacyBgmTracks,
  repairSpeedSourceStarts,
}

test.each(Object.entries(PASSES))('%s keeps documents in order and is done after one run', (_, pass) => {
  for (let seed = 0; seed < 100; seed++) {
    const project = cloneProject(deepFreeze(randomProject(seed)))
    pass(project)
    expect(findViolations(project), `seed ${seed}`).toEqual([])
    const again = cloneProject(project)
    pass(again)
    expect(again, `seed ${seed}`).toEqual(project)
  }
})

test('the editor starts from a copy in order', () => {
  for (let seed = 0; seed < 50; seed++) {
    const project = deepFreeze(randomProject(seed))
    expect(projectForEditing(project), `seed ${seed}`).toEqual(project)
  }
})

test.each(Object.entries({ ensureCompositeGroup, regroupTextTracks, syncCompositeOverlays }))(
  '%s answers the document itself when there is nothing to do',
  (_, pass) => {
    for (let seed = 0; seed < 100; seed++) {
      const project = deepFreeze(randomProject(seed))
      expect(pass(project), `seed ${seed}`).toBe(project)
    }
  },
)
