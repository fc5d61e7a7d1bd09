/*
 * Builds the projects of seeds 0 to 99, each of them twice, and expects no violations and equal
 * results.
 */
import { expect, test } from 'vitest'
import { findViolations } from './invariants'
import { randomProject } from './random-project'

test('random projects are in order and repeat themselves', () => {
  for (let seed = 0; seed < 100; seed++) {
    const project = randomProject(seed)
    expect(findViolations(project), `seed ${seed}`).toEqual([])
    expect(randomProject(seed)).toEqual(project)
  }
})
