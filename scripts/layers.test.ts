import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'

// Which folder may import which; "types" allows only `import type`. Tests and measures also use the backend and the in-memory desktop.
const DOORS: Record<string, Record<string, 'all' | 'types'>> = {
  common: {},
  bridge: { common: 'all', platform: 'types' },
  platform: { common: 'all' },
  main: { common: 'all', bridge: 'all', platform: 'all' },
  renderer: { common: 'all', bridge: 'types' },
  backend: { common: 'all' },
}
/** Entries that join two rooms. */
const JOINTS = ['bridge/page.ts imports platform/page/start']
const IMPORTS =
  /^(?:import|export)\s+(type\s)?(?:[^'"]*?\sfrom\s+)?['"](\.[^'"]+)['"]|\bimport\(\s*['"](\.[^'"]+)['"]\)/gm

test.each(Object.keys(DOORS))('%s/ keeps to its doors', (room) => {
  const sources = readdirSync(room, { recursive: true, encoding: 'utf8' }).filter(
    (name) => /(?<!\.(?:test|bench))\.tsx?$/.test(name) && !/(?:^|\/)test(?:ing\/|-)/.test(name),
  )
  const wrong = sources.flatMap((name) => {
    const file = path.join(room, name)
    return [...readFileSync(file, 'utf8').matchAll(IMPORTS)].flatMap(([, typeOnly, from, lazy]) => {
      const to = path.join(path.dirname(file), from ?? lazy ?? '')
      const target = to.split(path.sep)[0] ?? ''
      const door = DOORS[room]?.[target]
      return target === room || door === 'all' || (door === 'types' && typeOnly) ? [] : [`${file} imports ${to}`]
    })
  })
  expect(wrong.filter((line) => !JOINTS.includes(line))).toEqual([])
})
