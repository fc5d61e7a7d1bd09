// Timelines of 100 slots and about 2000 clips. Outside a page the texts are estimated instead of measured.
import { randomProject } from './testing/random-project'
import { generatePreviewVariants } from './variants/generate'

export const measures = [
  {
    name: 'variants-500-ms',
    unit: 'ms',
    run: async () => {
      const project = randomProject(1, { slots: [100, 100], videoTracks: [8, 8], voiceGroups: [3, 3] })
      const times = Array.from({ length: 5 }, () => {
        const start = performance.now()
        const { length } = generatePreviewVariants(project, { maxVariants: 500 })
        if (length !== 500) throw new Error(`Only ${length} variants`)
        return performance.now() - start
      })
      return times.sort((a, b) => a - b)[2] ?? 0
    },
  },
]
