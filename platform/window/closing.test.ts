import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { rm } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { build } from 'vite'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { eventually } from '../testing/eventually'
import { openTestDesktop, prepareTestFolder, type TestDesktop } from '../testing/test-desktop'
import { silence } from './silence-watch'

let open: TestDesktop | undefined
afterEach(async () => {
  await open?.close()
  open = undefined
})
const processesOn = (folder: string, isWanted = (_command: string) => true) =>
  execFileSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8', maxBuffer: 2 ** 26 })
    .split('\n')
    .filter((line) => line.includes(folder) && isWanted(line))
    .map((line) => Number.parseInt(line, 10))
/** Its helpers may have lower numbers, since systems begin anew after the highest. */
const isBrowserItself = (command: string) => !command.includes(' --type=')

test('a close waits for the application, a reload does not', async () => {
  let agreed = false
  const mayClose = vi.fn(() => agreed)
  const closed = vi.fn()
  open = await openTestDesktop({ mayClose })
  const { window, run } = open
  window.onClosed(closed)
  /** As the window's close button does; resolves when the browser has its answer. */
  const askToClose = () =>
    new Promise<void>((resolve) => {
      const stop = window.session.on('Page.javascriptDialogClosed', () => {
        stop()
        resolve()
      })
      window.session.send('Page.close').catch(() => undefined)
    })

  /** A page of a moment's age is closed without a question. */
  const canAsk = () => eventually(async () => expect(await run('navigator.userActivation.hasBeenActive')).toBe(true))

  await canAsk()
  await askToClose()
  expect(mayClose).toHaveBeenCalledTimes(1)
  await run(`window.old = 1; setTimeout(() => location.reload()); 0`)
  await eventually(async () => expect(await run('typeof old + typeof cloud')).toBe('undefinedobject'))
  await canAsk()
  expect(mayClose).toHaveBeenCalledTimes(1)
  await askToClose()
  expect(mayClose).toHaveBeenCalledTimes(2)
  expect(closed).not.toHaveBeenCalled()
  agreed = true
  // The browser passes over a close that comes while it still ends the one before.
  await eventually(() => {
    window.session.send('Page.close').catch(() => undefined)
    expect(closed).toHaveBeenCalled()
  })
})

test('a page whose process is killed is reported and comes back with its bridge', async () => {
  open = await openTestDesktop()
  const { window, run } = open
  const crashed = vi.fn()
  window.onCrash(crashed)
  const waiting = run('new Promise(() => {})')
  window.session.send('Page.crash').catch(() => undefined)
  await expect(waiting).rejects.toThrow('crashed')
  expect(crashed).toHaveBeenCalledWith({ reason: expect.any(String), exitCode: expect.any(Number) })
  await eventually(() => expect(window.isPageConnected()).toBe(false))
  await window.session.send('Page.reload')
  await eventually(async () => expect(await run('typeof cloud')).toBe('object'))
  await eventually(() => expect(window.isPageConnected()).toBe(true))
})

test('a page that hangs is told of', async () => {
  const usual = { ...silence }
  onTestFinished(() => void Object.assign(silence, usual))
  Object.assign(silence, { askEveryMs: 100, limitMs: 1000 })
  open = await openTestDesktop()
  const { window, run } = open
  const silent = vi.fn()
  window.onSilent(silent)
  await eventually(async () => {
    silent.mockClear()
    await wait(1500)
    expect(silent).not.toHaveBeenCalled()
  })
  // On a busy machine nobody may have looked before the page is back.
  while (!silent.mock.calls.length) {
    void run('for (const end = Date.now() + 3000; Date.now() < end; );').catch(() => undefined)
    await wait(1500)
  }
})

test('a killed browser counts as a crash and as closed', async () => {
  const exit = vi.fn()
  open = await openTestDesktop({ exit })
  const crashed = vi.fn()
  const allClosed = vi.fn()
  open.window.onCrash(crashed)
  open.desktop.onAllWindowsClosed(allClosed)
  for (const browser of processesOn(open.folder, isBrowserItself)) process.kill(browser, 'SIGKILL')
  await eventually(() => expect(allClosed).toHaveBeenCalled())
  expect(crashed).toHaveBeenCalledWith({ reason: 'browser-ended', exitCode: 9 })
  open.desktop.quit()
  expect(exit).toHaveBeenCalled()
})

test('main processes: second start, hard kill, restart at once, termination signal', async () => {
  const folder = await prepareTestFolder()
  await build({
    configFile: false,
    ssr: { noExternal: true },
    logLevel: 'error',
    build: { ssr: 'platform/testing/bare-main.ts', outDir: path.join(folder, 'node'), target: 'node20' },
  })
  const start = () => {
    const child = spawn(process.execPath, [path.join(folder, 'node/bare-main.js'), folder])
    const output = { text: '' }
    child.stdout.on('data', (text) => {
      output.text += text
    })
    child.stderr.on('data', (text) => {
      output.text += text
    })
    return { child, output, ended: new Promise((resolve) => child.once('exit', resolve)) }
  }
  const says = (output: { text: string }, word: string) => eventually(() => expect(output.text).toContain(word))
  const started: ChildProcess[] = []
  try {
    const first = start()
    started.push(first.child)
    await says(first.output, 'ready')
    expect(await start().ended).toBe(1)
    await says(first.output, 'second start')

    const isWork = (command: string) => command.endsWith(' work')
    expect(processesOn(folder, isWork)).toHaveLength(1)
    first.child.kill('SIGKILL')
    await eventually(() => expect(processesOn(folder, isWork)).toEqual([]))
    const next = start()
    started.push(next.child)
    await says(next.output, 'ready')
    next.child.kill('SIGTERM')
    expect(await next.ended).toBe(0)
    expect(next.output.text).toMatch(/ready\nquitting\nasked\n$/)
    await eventually(() => expect(processesOn(folder)).toEqual([]))
  } finally {
    for (const child of started) child.kill('SIGKILL')
    await rm(folder, { recursive: true, force: true, maxRetries: 10 })
  }
})
