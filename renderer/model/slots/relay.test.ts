import { expect, test } from 'vitest'
import { cloneProject } from '../document/clone'
import { storyboardTrackOf } from '../document/lookup'
import { deepFreeze } from '../testing/freeze'
import { findViolations } from '../testing/invariants'
import { randomProject } from '../testing/random-project'
import { Seeded } from '../testing/seeded'
import { spansOf, testClip, testProject } from '../testing/small-project'
import { makeVoiceLane } from '../tracks/voice-groups'
import { copySlots, moveStoryboardSlotInPlace, relayStoryboardClips } from './relay'

test('slots of any length in any order keep the document in order', () => {
  for (let seed = 0; seed < 200; seed++) {
    const random = new Seeded(seed)
    const project = cloneProject(deepFreeze(randomProject(seed)))
    const storyboard = storyboardTrackOf(project)
    if (!storyboard) throw new Error('no storyboard')
    for (let step = 0; step < 4; step++) {
      const slot = random.pick(storyboard.clips)
      const label = `seed ${seed}, step ${step}`
      if (random.chance(0.4)) moveStoryboardSlotInPlace(project, storyboard, slot.id, random.int(0, project.duration))
      else {
        const before = copySlots(storyboard)
        slot.timelineDuration = random.int(12000, 900000)
        relayStoryboardClips(project, storyboard, before)
      }
      expect(findViolations(project), label).toEqual([])
    }
    const settled = cloneProject(project)
    relayStoryboardClips(settled, storyboardTrackOf(settled) ?? storyboard)
    expect(settled, `seed ${seed} relaid again`).toEqual(project)
  }
})

test('split voice that a short slot cut says all its words again in a longer one', () => {
  const piece = (id: string, start: number, fields = {}) =>
    testClip(id, 'voice', start, 2, { storyboardClipId: 's0', sourceTotalDuration: 480000, ...fields })
  const pieces = [piece('a', 0), piece('b', 2, { sourceStart: 240000 })]
  const project = testProject([4], makeVoiceLane('audio', 'voice', 'g', '', 34, pieces))
  const storyboard = storyboardTrackOf(project)
  const [slot] = storyboard?.clips ?? []
  if (!storyboard || !slot) throw new Error('no slot')
  for (const seconds of [1, 5]) {
    const before = copySlots(storyboard)
    slot.timelineDuration = seconds * 120000
    relayStoryboardClips(project, storyboard, before)
  }
  expect(spansOf(project, 'voice')).toEqual([
    ['a', 0, 2],
    ['b', 2, 4],
  ])
})
