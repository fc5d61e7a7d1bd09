// Builds pages, bridge script and Node programs into dist/, each only when its sources changed since.
import fs from 'node:fs'
import path from 'node:path'
import { root, takeTurn } from './project-folder.mjs'

const shared = ['common', 'vite.config.ts', 'package-lock.json']
const OUTPUTS = {
  bridge: { folder: 'dist/bridge', sources: ['bridge', 'platform', ...shared] },
  node: { folder: 'dist/node', sources: ['main', 'backend', 'platform', 'bridge', ...shared] },
  pages: { folder: 'dist/pages', sources: ['renderer', 'resources/fonts', ...shared] },
}

function newest(name) {
  const entry = path.join(root, name)
  const stat = fs.statSync(entry, { throwIfNoEntry: false })
  if (!stat) return 0
  if (!stat.isDirectory()) return stat.mtimeMs
  return Math.max(stat.mtimeMs, ...fs.readdirSync(entry).map((child) => newest(path.join(name, child))))
}

const staleOutputs = () =>
  Object.entries(OUTPUTS).filter(([mode, { folder, sources }]) => {
    const built = fs.statSync(path.join(root, folder, `.${mode}`), { throwIfNoEntry: false })?.mtimeMs ?? 0
    return sources.some((source) => newest(source) > built)
  })

export async function build() {
  if (!staleOutputs().length) return
  const endTurn = await takeTurn()
  try {
    // Looked at again: another start may have built some meanwhile.
    const stale = staleOutputs()
    const { build: bundle } = await import('vite')
    for (const [mode, { folder }] of stale) {
      const started = new Date()
      await bundle({ mode, configFile: path.join(root, 'vite.config.ts'), logLevel: 'warn' })
      fs.writeFileSync(path.join(root, folder, `.${mode}`), '')
      fs.utimesSync(path.join(root, folder, `.${mode}`), started, started)
    }
  } finally {
    endTurn()
  }
}

if (process.argv[1] === import.meta.filename) await build()
