// One page by itself in the installed browser, built as it ships, with files beside it.
import { mkdtempSync, rmSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { build, preview } from 'vite'
import { findBrowser } from '../../platform/browsers.mjs'
import { PATIENCE_MS } from './application'

export interface ServedPage {
  page: Page
  /** Where the files are, without a slash at the end. */
  address: string
  close(): Promise<void>
}

/** As the application starts its window: media play without a click, and are heard. */
const SWITCHES = [
  '--no-sandbox',
  '--disable-background-networking',
  '--autoplay-policy=no-user-gesture-required',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
]

export async function openServedPage(
  html: string,
  files: string,
  viewport: { width: number; height: number },
): Promise<ServedPage> {
  const outDir = mkdtempSync(path.join(tmpdir(), 'served-page-'))
  const common = { root: path.dirname(path.resolve(html)), configFile: false, logLevel: 'error' } as const
  await build({
    ...common,
    publicDir: files,
    define: { 'process.env.NODE_ENV': '"production"' },
    oxc: { jsx: { runtime: 'automatic', development: false } },
    build: { outDir, emptyOutDir: true, rollupOptions: { input: path.resolve(html) } },
  })
  const server = await preview({ ...common, build: { outDir }, preview: { host: '127.0.0.1', port: 0 } })
  const place = server.httpServer.address()
  const address = `http://127.0.0.1:${typeof place === 'object' ? place?.port : ''}`
  const browser = await chromium.launch({
    executablePath: findBrowser(),
    args: SWITCHES,
    ignoreDefaultArgs: ['--mute-audio'],
  })
  const close = async () => {
    await browser.close()
    await server.close()
    rmSync(outDir, { recursive: true, force: true })
  }
  try {
    const page = await browser.newPage({ viewport })
    page.setDefaultTimeout(PATIENCE_MS)
    await page.route('**/fonts/*', async (route) => {
      const name = path.basename(new URL(route.request().url()).pathname)
      await route.fulfill({ body: await readFile(path.resolve('resources/fonts', name)), contentType: 'font/ttf' })
    })
    await page.goto(`${address}/${path.basename(html)}`)
    return { page, address, close }
  } catch (failure) {
    await close()
    throw failure
  }
}
