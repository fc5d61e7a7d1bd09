// Set-up, then every check; the first that fails ends the run. Names behind it choose tests: npm test -- move-clip
import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { build } from './build.mjs'
import { root } from './project-folder.mjs'
import { setUp } from './setup.mjs'

await setUp()
await build()

const chosen = process.argv.slice(2)
function check(program, ...args) {
  const file = path.join(root, 'node_modules', program)
  const { status } = spawnSync(process.execPath, [file, ...args], { cwd: root, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}
if (!chosen.length) {
  for (const side of ['node', 'page', 'test']) check('typescript/bin/tsc', '-p', `tsconfig.${side}.json`)
  check('@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.')
}
check('vitest/vitest.mjs', 'run', ...chosen)
