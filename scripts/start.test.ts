import { spawn } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

// The first life is short, the second start fails, and the third server stays and saves before it ends.
const SERVER = `
import { appendFileSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
process.on('SIGTERM', () => {
  appendFileSync('lives', 'saved\\n')
  process.exit()
})
appendFileSync('lives', 'started\\n')
const life = readFileSync('lives', 'utf8').split('\\n').length - 1
if (life === 2) process.exit(1)
const server = createServer((request, response) => response.end())
server.listen(0, '127.0.0.1', () => console.log('backend ready http://127.0.0.1:' + server.address().port))
if (life === 1) setTimeout(() => process.exit(), 300)`
const WINDOW = `
import { readFileSync } from 'node:fs'
setInterval(() => readFileSync('lives', 'utf8').split('\\n').length > 3 && process.exit(), 100)`

test('a local server whose restart fails comes back all the same, and may save when the window has closed', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-start-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const part of ['scripts', 'common', 'platform']) cpSync(part, path.join(folder, part), { recursive: true })
  symlinkSync(path.resolve('resources'), path.join(folder, 'resources'))
  const later = new Date(Date.now() + 3_600_000)
  const files = {
    'package.json': '{ "type": "module" }',
    'package-lock.json': '',
    'node_modules/.installed-lock.json': '',
    'dist/node/backend.js': SERVER,
    'dist/node/main.js': WINDOW,
    // All is built.
    'dist/node/.node': '',
    'dist/pages/.pages': '',
    'dist/bridge/.bridge': '',
  }
  for (const [name, text] of Object.entries(files)) {
    const file = path.join(folder, name)
    mkdirSync(path.dirname(file), { recursive: true })
    writeFileSync(file, text)
    utimesSync(file, later, later)
  }
  const { QUORIX_SERVER_URL, npm_lifecycle_event, ...env } = process.env
  const start = spawn(process.execPath, ['scripts/start.mjs'], {
    cwd: folder,
    env: { ...env, QUORIX_HEADLESS: '1', QUORIX_DATA_DIR: path.join(folder, 'data') },
    stdio: 'ignore',
  })
  onTestFinished(() => void start.kill())
  expect(await new Promise((resolve) => start.once('exit', resolve))).toBe(0)
  expect(readFileSync(path.join(folder, 'lives'), 'utf8')).toBe('started\nstarted\nstarted\nsaved\n')
})
