import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'

const filesOf = (ending: RegExp) =>
  readdirSync('renderer', { recursive: true, encoding: 'utf8' }).filter((name) => ending.test(name))
const textOf = (name: string) => readFileSync(path.join('renderer', name), 'utf8')
const areaOf = (name: string) =>
  name
    .split(path.sep)
    .slice(0, name.startsWith('pages') ? 2 : 1)
    .join('/')

/** Classes that a stylesheet gives a look by themselves, in any state; together with another class they are only changed. */
function classesDefinedBy(css: string): Set<string> {
  const rules = css.replace(/\/\*.*?\*\//gs, '').matchAll(/([^{};]+)\{/g)
  const selectors = [...rules].flatMap(([, list = '']) => list.split(/,(?![^(]*\))/))
  const named = selectors.map((selector) =>
    [...selector.matchAll(/\.(?!is-)([a-z][\w-]*)/gi)].map(([, name = '']) => name),
  )
  return new Set(named.flatMap((names) => (names.length === 1 ? names : [])))
}

test('no two areas define the same class: both looks would be on every page', () => {
  const areas = new Map<string, Set<string>>()
  for (const name of filesOf(/\.css$/))
    for (const defined of classesDefinedBy(textOf(name)))
      areas.set(defined, (areas.get(defined) ?? new Set()).add(areaOf(name)))
  expect(areas.size).toBeGreaterThan(500)
  expect([...areas].filter(([, { size }]) => size > 1).map(([name, at]) => `${name}: ${[...at].join(', ')}`)).toEqual(
    [],
  )
})
