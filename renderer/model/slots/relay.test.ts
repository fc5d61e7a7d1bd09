import { expect, test } from 'vitest'
import { cloneProject } from '../document/clone'
import { findViolations } from '../document/invariants'
import { storyboardTrackOf } from '../document/lookup'
import { deepFreeze } from '../testing/freeze'
import { randomProject } from '../testing/random-project'
import { Seeded } from '../testing/seeded'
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
