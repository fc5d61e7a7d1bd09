import { exportFilms, walkRoad } from './road'

export const measures = [
  {
    name: 'road-s',
    unit: 's',
    async run() {
      const started = performance.now()
      const step = async <Value>(name: string, work: () => Promise<Value>) => {
        const before = performance.now()
        const value = await work()
        console.log(`  ${name} ${((performance.now() - before) / 1000).toFixed(2)} s`)
        return value
      }
      const { application, variants } = await walkRoad(step)
      await step('export', () => exportFilms(application, variants.slice(0, 3), 'road'))
      const seconds = (performance.now() - started) / 1000
      await application.close()
      return seconds
    },
  },
]
