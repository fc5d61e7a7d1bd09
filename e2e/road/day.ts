// Somebody who clicks, drags and types everywhere, a whole day long, without any plan.
import type { CDPSession, Page } from 'playwright-core'
import { Seeded } from '../../renderer/model/testing/seeded'
import { type Application, PATIENCE_MS } from '../testing/application'
import { openVariants } from './films'
import { shown } from './road'
import { openScript } from './sources'

/** What leaves the program, and with it the day. */
const LEAVES = '退出登录|注销|退出企业|Sign out|Close account|Leave team'
const KEYS = [
  ...['Escape', 'Escape', 'Enter', 'Tab', 'Shift+Tab', 'Space', 'Delete', 'Backspace', 'Home', 'End'],
  ...['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Shift+ArrowRight', 'PageDown', 'F2', 'q', 'w', 'v', 'b'],
  ...['a', 'b', 'c', 'd', 'j', 'l', 's', 'v', 'x', 'y', 'z', 'Shift+z', '=', '-', '0'].map((key) => `Control+${key}`),
]
const TEXTS = [
  '换季护肤',
  '99',
  '-1',
  '0.5',
  '💙 一整天都水润',
  'a',
  ' ',
  '100000',
  '这瓶精华今天只要九十九元，清爽不粘腻，换季也稳定',
]
const MOST_TABS = 8
/** For a first click out of something that may still be busy or covered. */
const CLICK_MS = 500

interface Target {
  x: number
  y: number
  label: string
  takesText: boolean
}

/** Everything in sight that answers to a pointer and is not covered by something else. */
function findTargets(leaves: string): Target[] {
  const places =
    'button, a, input, textarea, label, [role], [draggable=true], [data-clip-id], [contenteditable=true], [tabindex="0"]'
  return [...document.querySelectorAll<HTMLElement>(places)].flatMap((element) => {
    const { left, top, width, height } = element.getBoundingClientRect()
    const [x, y] = [left + width / 2, top + height / 2]
    if (!width || !height || x < 0 || y < 0 || x > innerWidth || y > innerHeight) return []
    const seen = document.elementFromPoint(x, y)
    if (!seen || !(element.contains(seen) || seen.contains(element)) || element.matches(':disabled')) return []
    const text = element.getAttribute('aria-label') || element.textContent || element.getAttribute('title') || ''
    if (new RegExp(leaves).test(element.closest('button, [role=menuitem]')?.textContent ?? text)) return []
    const takesText = element.matches('textarea, [contenteditable=true], input:not([type=range], [type=checkbox])')
    const label = `${element.dataset.testid ?? element.className} "${text.slice(0, 20)}"`
    return [{ x, y, label, takesText }]
  })
}

export interface Trouble {
  /** What was done last when it was noticed. */
  after: string[]
  text: string
}

export class Day {
  readonly troubles: Trouble[] = []
  readonly #random: Seeded
  readonly #done: string[] = []
  #session!: CDPSession

  constructor(
    readonly application: Application,
    readonly seed: number,
  ) {
    this.#random = new Seeded(seed)
  }

  get #page(): Page {
    return this.application.page
  }

  /** With a cut and its films open, since chance alone would rarely get so far. */
  async begin(): Promise<void> {
    await openScript(this.#page, '换季护肤精华分享')
    await shown(this.#page).getByTestId('easy-mix-go-track-edit').click()
    await shown(this.#page).locator('.timeline-clip--subtitle').first().waitFor()
    await openVariants(this.#page)
    this.#page.on('pageerror', (error) => this.#note(`${error.stack}`))
    this.#page.on('console', (message) => {
      if (message.type() === 'error') this.#note(`${message.text()} ${message.location().url}`)
    })
    this.#page.on('dialog', () => undefined)
    this.#session = await this.#page.context().newCDPSession(this.#page)
    // Whoever is asked for a file changes his mind.
    await this.#session.send('Page.enable')
    await this.#session.send('Page.setInterceptFileChooserDialog', { enabled: true, cancel: true })
  }

  #note(text: string): void {
    this.troubles.push({ after: this.#done.slice(-6), text })
  }

  /** One thing after the other, until the time is over. */
  async work(milliseconds: number): Promise<number> {
    const end = Date.now() + milliseconds
    let steps = 0
    while (Date.now() < end) {
      await this.#act()
      steps++
      if (steps % 10 === 0) await this.#lookAround(steps)
    }
    return steps
  }

  async #act(): Promise<void> {
    const random = this.#random
    const { mouse, keyboard } = this.#page
    const targets = await this.#page.evaluate(findTargets, LEAVES)
    const target = targets.length ? random.pick(targets) : { x: 5, y: 5, label: 'nothing', takesText: false }
    const kind = random.next()
    if (kind < 0.6) {
      const button = random.chance(0.1) ? 'right' : 'left'
      const clickCount = random.chance(0.12) ? 2 : 1
      this.#done.push(`${button} click x${clickCount} ${target.label}`)
      await mouse.click(target.x, target.y, { button, clickCount })
      if (target.takesText) await keyboard.type(random.pick(TEXTS))
    } else if (kind < 0.75) {
      const to = targets.length ? random.pick(targets) : target
      this.#done.push(`drag ${target.label} to ${to.label}`)
      await mouse.move(target.x, target.y)
      await mouse.down()
      await mouse.move(to.x, to.y, { steps: 4 })
      await mouse.up()
    } else if (kind < 0.95) {
      const key = random.pick(KEYS)
      this.#done.push(key)
      await keyboard.press(key)
    } else {
      this.#done.push(`wheel over ${target.label}`)
      await mouse.move(target.x, target.y)
      await mouse.wheel(random.int(-200, 200), random.int(-600, 600))
    }
  }

  async #lookAround(steps: number): Promise<void> {
    const reading = this.#page.locator('body').innerText({ timeout: PATIENCE_MS })
    const seen = await reading.catch((cause) => {
      throw new Error(this.tell('The window does not answer'), { cause })
    })
    const slip = /.*\b(NaN|undefined|null|\[object \w+\]|[A-Z]\w*Error)\b.*/.exec(seen)?.[0]
    if (slip) this.#note(`The page says: ${slip}`)
    // A test that says nothing for minutes is ended, as it seems to hang.
    if (steps % 300 === 0) console.log(`${steps} steps`)
    if (steps % 60 === 0) {
      await this.goHome(MOST_TABS)
      await this.#openSomething()
    }
  }

  /** Out of whatever is open, to the first page. Some tabs are closed when there are too many. */
  async goHome(tabsToKeep: number): Promise<void> {
    const home = this.#page.getByTestId('topbar-brand-home').locator('visible=true').first()
    const deadline = Date.now() + PATIENCE_MS
    const leave = async (timeout: number) => {
      await this.#page.evaluate(() => {
        // The browser itself does this on Escape, but not without a visible window.
        if (document.fullscreenElement) void document.exitFullscreen()
        // Dialogs in which much was written are not left by Escape.
        const buttons = [...document.querySelectorAll<HTMLElement>('[role=dialog] button')]
        buttons.findLast(({ textContent }) => /^(取消|Cancel)$/.test(textContent))?.click()
      })
      await this.#page.keyboard.press('Escape')
      return home.click({ timeout }).then(
        () => true,
        () => false,
      )
    }
    // What is busy can't be left at once, and a busy machine needs long for a click.
    for (let timeout = CLICK_MS; !(await leave(timeout)); timeout *= 1.3)
      if (Date.now() > deadline) throw new Error(this.tell('There is no way back to the first page'))
    this.#done.push('home')
    const crosses = this.#page.locator('[data-testid^="editor-page-nav-tab-close-"]').locator('visible=true')
    while ((await crosses.count()) > tabsToKeep) await crosses.first().click()
  }

  async #openSomething(): Promise<void> {
    const places = ['.page-tab__name', '.page-tab__name', '.rail__item', '[data-testid^="cover-center-action"]']
    const place = this.#random.pick(places)
    this.#done.push(`open ${place}`)
    const open = ([selector, share]: [string, number]) => {
      const doors = document.querySelectorAll<HTMLElement>(selector)
      doors[Math.floor(share * doors.length)]?.click()
    }
    await this.#page.evaluate(open, [place, this.#random.next()] as [string, number])
  }

  /** Megabytes of the page's own objects. The process holds more: Playwright keeps there what was ever loaded. */
  async heap(): Promise<number> {
    await this.#session.send('HeapProfiler.collectGarbage')
    const { usedSize } = await this.#session.send('Runtime.getHeapUsage')
    return usedSize / 1e6
  }

  tell(what: string): string {
    return `${what} (seed ${this.seed}, after ${this.#done.slice(-8).join('; ')})`
  }
}
