// The real desktop without a visible window, on a small page of the test's own.
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { build, type Rollup } from 'vite'
import type { Desktop, MainWindowSettings } from '../desktop'
import type { BrowserWindow } from '../window/main-window'
import { desktopIn, TEST_WINDOW } from './bare-desktop'

export interface TestDesktop {
  desktop: Desktop
  window: BrowserWindow
  folder: string
  /** Runs a script in the page. */
  run<Value>(script: string): Promise<Value>
  close(): Promise<void>
}
interface TestSettings extends Partial<MainWindowSettings> {
  /** Before the window opens. */
  prepare?(desktop: Desktop): void
  exit?(): void
}

let bridgeScript: Promise<string> | undefined
async function buildBridgeScript(): Promise<string> {
  const [built] = (await build({ mode: 'bridge', logLevel: 'error', build: { write: false } })) as Rollup.RollupOutput[]
  return built?.output[0].code ?? ''
}

/** A data folder with a page and the injected script; the environment points there. */
export async function prepareTestFolder(): Promise<string> {
  bridgeScript ??= buildBridgeScript()
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-desktop-'))
  mkdirSync(path.join(folder, 'pages'))
  writeFileSync(path.join(folder, 'pages/index.html'), '<!doctype html><title>Test</title><body></body>')
  writeFileSync(path.join(folder, 'bridge.js'), await bridgeScript)
  process.env.QUORIX_DATA_DIR = folder
  process.env.QUORIX_HEADLESS = '1'
  return folder
}

export async function openTestDesktop({
  prepare,
  exit = () => undefined,
  ...settings
}: TestSettings = {}): Promise<TestDesktop> {
  const folder = await prepareTestFolder()
  const desktop = desktopIn(folder, exit)
  await desktop.claimSingleInstance(() => undefined)
  prepare?.(desktop)
  const window = (await desktop.openMainWindow({ ...TEST_WINDOW, ...settings })) as BrowserWindow
  await new Promise<void>((resolve) => window.onFirstLoad(resolve))
  return {
    desktop,
    window,
    folder,
    run: (script) => window.session.evaluate(script),
    async close() {
      window.close()
      await window.closed
      desktop.quit()
      await rm(folder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}
