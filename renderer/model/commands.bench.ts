// Every command on a timeline of 100 slots and more than 2000 clips. Pointer moves run commands, so each must fit into a frame.
import type { MixProject } from '../../common/records/mix-project'
import { RANDOM_COMMANDS, randomStep } from './testing/random-commands'
import { randomProject } from './testing/random-project'
import { Seeded } from './testing/seeded'

const RUNS = 15
const MOST_TRIES = 120

/** Median of the runs that changed something; refusals are quick. */
function medianOf(name: string, project: MixProject): number {
  const random = new Seeded(7)
  const times: number[] = []
  for (let tries = 0; tries < MOST_TRIES && times.length < RUNS + 5; tries++) {
    const start = performance.now()
    const { project: changed } = randomStep(project, random, [name])
    if (changed !== project) times.push(performance.now() - start)
  }
  const warm = times.slice(5).sort((a, b) => a - b)
  return warm[Math.floor(warm.length / 2)] ?? 0
}

export const measures = [
  {
    name: 'command-ms',
    unit: 'ms',
    run: async () => {
      const project = randomProject(1, { slots: [100, 100], videoTracks: [8, 8], voiceGroups: [3, 3] })
      return Math.max(...Object.keys(RANDOM_COMMANDS).map((name) => medianOf(name, project)))
    },
  },
]
export { medianOf }
