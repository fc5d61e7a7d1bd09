import { afterEach, expect, test } from 'vitest'
import type { MixProject } from '../../../common/records/mix-project'
import { setIdClock } from '../document/ids'
import { deepFreeze } from '../testing/freeze'
import { findViolations } from '../testing/invariants'
import { RANDOM_COMMANDS, randomStep } from '../testing/random-commands'
import { randomProject } from '../testing/random-project'
import { Seeded } from '../testing/seeded'

afterEach(() => setIdClock())

const REMOVING = /^(delete|clear|arrange|redub|merge|import(Script|Tts))/
/** Commands that work with copies on the edit track, where clips stand in two places. */
const EDIT_TRACK = [
  ...['copySlotToEditTrack', 'copySlotToEditTrack', 'move', 'trim', 'trimEditClipAt', 'splitClipAt', 'deleteClip'],
  ...['splitSubtitleSegment', 'mergeSubtitleSegment', 'setSubtitleSegmentKeywords'],
  ...['addSubtitleSegment', 'updateVoiceSettings', 'updateVideoSettings', 'fitSpeedToSlots', 'dropMaterialPayload'],
]

/** Clips that are saved with the document. */
const savedClips = (project: MixProject): string[] =>
  project.tracks.flatMap((track) => (track.kind === 'edit' ? [] : track.clips.map((clip) => clip.id)))

function runSequence(seed: number, steps: number, names?: readonly string[]): void {
  let now = 1_700_000_000_000
  setIdClock(() => now++)
  const random = new Seeded(seed)
  const done: string[] = []
  let project = deepFreeze(randomProject(seed))
  for (let step = 0; step < steps; step++) {
    const { name, project: next } = randomStep(project, random, names)
    done.push(name)
    const where = `seed ${seed}: ${done.join(', ')}`
    expect(findViolations(next), where).toEqual([])
    if (!REMOVING.test(name)) {
      const left = new Set(savedClips(next))
      expect(
        savedClips(project).filter((id) => !left.has(id)),
        where,
      ).toEqual([])
    }
    project = deepFreeze(next)
  }
  expect(JSON.parse(JSON.stringify(project)), `seed ${seed}`).toStrictEqual(project)
}

test.each([
  ['all commands', undefined],
  ['commands on the edit track', EDIT_TRACK],
])('documents stay in order, and no clip is lost, under long sequences of %s', (_, names) => {
  for (let seed = 0; seed < 150; seed++) runSequence(seed, 25, names)
})

test('every command changes something now and then, and leaves alone what it does not change', () => {
  const idle = new Set(Object.keys(RANDOM_COMMANDS))
  const random = new Seeded(1)
  for (let seed = 0; idle.size > 0 && seed < 400; seed++) {
    const before = deepFreeze(randomProject(seed))
    for (const name of idle) {
      const { project: after } = randomStep(before, random, [name])
      if (after === before) continue
      idle.delete(name)
      const known = new Set(before.tracks.flatMap((track) => track.clips))
      const kept = after.tracks.flatMap((track) => track.clips).filter((clip) => known.has(clip))
      const isBroad = name === 'arrangeProject' || name === 'applyTextStyle' || known.size < 10
      if (!isBroad) expect(kept.length, name).toBeGreaterThan(0)
    }
  }
  // Clips that could be copied one by one live on tracks of earlier versions only.
  expect([...idle]).toEqual(['copyClipToEditTrack'])
})
