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
// Inside a room: from the ground up, each folder may import only those before it.
const FLOORS: Record<string, string[]> = {
  renderer: [
    'i18n',
    'ui',
    'model',
    'shell',
    'account',
    'task-center',
    'library',
    'voice',
    'workbench',
    'playback',
    'timeline',
    'pages',
    'app',
  ],
  'renderer/model': [
    'document',
    'text',
    'edit-track',
    'tracks',
    'slots',
    'new-project',
    'tidy',
    'variants',
    'reader',
    'commands',
  ],
  main: ['core', 'media', 'links', 'cloud', 'tasks', 'update'],
}
/** Entries that join two rooms. */
const JOINTS = ['bridge/page.ts imports platform/page/start']
const IMPORTS =
  /^(?:import|export)\s+(type\s)?(?:[^'"]*?\sfrom\s+)?['"](\.[^'"]+)['"]|\bimport\(\s*['"](\.[^'"]+)['"]\)/gm

interface Import {
  file: string
  to: string
  typeOnly: boolean
}

function importsOf(room: string): Import[] {
  const sources = readdirSync(room, { recursive: true, encoding: 'utf8' }).filter(
    (name) => /(?<!\.(?:test|bench))\.tsx?$/.test(name) && !/(?:^|\/)test(?:ing\/|-)/.test(name),
  )
  return sources.flatMap((name) => {
    const file = path.join(room, name)
    return [...readFileSync(file, 'utf8').matchAll(IMPORTS)].map(([, typeOnly, from, lazy]) => ({
      file,
      to: path.join(path.dirname(file), from ?? lazy ?? ''),
      typeOnly: !!typeOnly,
    }))
  })
}

const tell = ({ file, to }: Import) => `${file} imports ${to}`

test.each(Object.keys(DOORS))('%s/ keeps to its doors', (room) => {
  const wrong = importsOf(room).filter(({ to, typeOnly }) => {
    const target = to.split(path.sep)[0] ?? ''
    const door = DOORS[room]?.[target]
    return target !== room && door !== 'all' && !(door === 'types' && typeOnly)
  })
  expect(wrong.map(tell).filter((line) => !JOINTS.includes(line))).toEqual([])
})

test.each(Object.keys(FLOORS))('inside %s/ nothing imports upwards', (room) => {
  const order = FLOORS[room] ?? []
  // Files beside the folders start the room, and may know all of them.
  const floorOf = (file: string) => order.indexOf(path.relative(room, file).split(path.sep)[0] ?? '')
  const inside = importsOf(room).filter(({ file, to }) => to.startsWith(room + path.sep) && floorOf(file) >= 0)
  expect(inside.filter(({ file, to }) => floorOf(to) < 0 || floorOf(to) > floorOf(file)).map(tell)).toEqual([])
})

test('a page never imports another one; only the workbench opens others, as its routes', () => {
  const pageOf = (file: string) => /^renderer[\\/]pages[\\/]([^\\/]+)[\\/]/.exec(file)?.[1]
  const wrong = importsOf('renderer').filter(({ file, to }) => {
    const [from, target] = [pageOf(file), pageOf(to)]
    return from && target && from !== target && from !== 'home'
  })
  expect(wrong.map(tell)).toEqual([])
})
