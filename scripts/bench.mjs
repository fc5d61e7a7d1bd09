// Measures what users wait for and prints a line for each: name value unit. Names behind it choose: npm run bench -- start-ms
// Measures stand in *.bench.ts files beside what they measure; each exports a list of {name, unit, run}.
import fs from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from './build.mjs'
import { root } from './project-folder.mjs'
import openRunFolder from './run-folder.mjs'
import { setUp } from './setup.mjs'

await setUp()
await build()
const { build: bundle } = await import('vite')

const files = fs
  .readdirSync(root, { recursive: true, encoding: 'utf8' })
  .filter((name) => name.endsWith('.bench.ts') && !/^(node_modules|dist)\b/.test(name))
const out = path.join(root, 'dist/bench')
await bundle({
  root,
  configFile: false,
  logLevel: 'warn',
  publicDir: false,
  build: {
    outDir: out,
    emptyOutDir: true,
    ssr: true,
    target: 'node20',
    rollupOptions: {
      input: Object.fromEntries(
        files.map((name) => [name.replaceAll(path.sep, '-').slice(0, -3), path.join(root, name)]),
      ),
    },
  },
})

const chosen = new Set(process.argv.slice(2))
const known = []
for (const file of fs.readdirSync(out).filter((name) => name.endsWith('.bench.js'))) {
  const { measures } = await import(pathToFileURL(path.join(out, file)).href)
  known.push(...measures)
}
const unknown = [...chosen].filter((name) => !known.some((measure) => measure.name === name))
if (unknown.length) {
  console.error(`No measure is named ${unknown.join(', ')}. There are: ${known.map(({ name }) => name).join(', ')}`)
  process.exit(1)
}
const print = console.log
// What the measured code itself has to say must not stand between the results.
Object.assign(console, { log: console.error, info: console.error })
const removeFolder = openRunFolder()
let failed = false
for (const { name, unit, run } of known) {
  if (chosen.size && !chosen.has(name)) continue
  try {
    print(`${name} ${Number((await run()).toPrecision(4))} ${unit}`)
  } catch (error) {
    failed = true
    console.error(`${name} failed: ${error instanceof Error ? error.stack : error}`)
  }
}
await removeFolder()
process.exit(failed ? 1 : 0)
