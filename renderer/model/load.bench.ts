// A large timeline: 100 slots and more than 2000 clips.
import { cloneProject } from './document/clone'
import { storyboardTrackOf } from './document/lookup'
import { readProject } from './reader/read-project'
import { copySlots, relayStoryboardClips } from './slots/relay'
import { randomProject } from './testing/random-project'

const large = () => randomProject(1, { slots: [100, 100], videoTracks: [8, 8], voiceGroups: [3, 3] })

/** Median of repeated runs, the first ones left out. */
function median(run: () => void): number {
  const times = Array.from({ length: 25 }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  })
  return times.slice(5).sort((a, b) => a - b)[10] ?? 0
}

export const measures = [
  {
    name: 'load-ms',
    unit: 'ms',
    run: async () => {
      const stored = JSON.stringify(large())
      return median(() => readProject(JSON.parse(stored)))
    },
  },
  {
    name: 'relay-ms',
    unit: 'ms',
    run: async () => {
      const project = large()
      return median(() => {
        const copy = cloneProject(project)
        const storyboard = storyboardTrackOf(copy)
        if (!storyboard?.clips[0]) throw new Error('The project has no slots')
        const before = copySlots(storyboard)
        storyboard.clips[0].timelineDuration += 120000
        relayStoryboardClips(copy, storyboard, before)
      })
    },
  },
]
