import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { registerBeforeQuitHook, type WorkFate } from '../../shell/before-quit'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount, settled } from '../../testing/mount'
import { Modal } from '../../ui/kit/modal'
import { AppCloseConfirmDialog } from './app-close-confirm-dialog'
import './app-update-dialog.css'

let bridge: FakeBridge
let page: Mounted
let removeHook: () => void
/** What the main process hears, and the saving in between. */
let log: unknown[]
let finishSaving: (fate?: WorkFate) => void

const dialog = () => document.querySelector('[data-testid="app-close-confirm"]')
const press = async (button: 'ok' | 'cancel') => {
  document.querySelector<HTMLElement>(`[data-testid="app-close-confirm-${button}"]`)?.click()
  await settled()
}
const request = async (ask: boolean) => {
  bridge.push('api', 'onCloseRequest', { ask })
  await settled()
}

beforeEach(() => {
  vi.useFakeTimers()
  log = []
  removeHook = registerBeforeQuitHook(() => {
    log.push('saving')
    return new Promise((resolve) => {
      finishSaving = resolve
    })
  })
  bridge = installFakeBridge({
    api: { closeDialogShown: () => log.push('shown'), respondClose: (answer) => log.push(answer) },
  })
  page = mount(<AppCloseConfirmDialog />)
})
afterEach(() => {
  page.unmount()
  removeHook()
  bridge.remove()
  vi.useRealTimers()
})

test('the window goes only when the open work is saved', async () => {
  await request(true)
  await press('cancel')
  expect([dialog(), log]).toEqual([null, ['shown', false]])
  await request(true)
  await press('ok')
  await press('cancel')
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await settled()
  expect(dialog()?.textContent).toContain('保存中…')
  expect(log.slice(2)).toEqual(['shown', 'saving'])
  finishSaving()
  await settled()
  expect(log.slice(4)).toEqual([true])
})

test('work that cannot be saved holds the window for five seconds', async () => {
  await request(true)
  await press('ok')
  vi.advanceTimersByTime(4999)
  await settled()
  expect(log.at(-1)).toBe('saving')
  vi.advanceTimersByTime(1)
  await settled()
  expect(log.at(-1)).toBe(true)
})

test('who leaves work behind is told what becomes of it, and decides again', async () => {
  for (const fate of ['kept', 'lost'] as const) {
    log = []
    await request(true)
    await press('ok')
    finishSaving(fate)
    await settled()
    expect(dialog()?.textContent).toContain({ kept: '下次启动时会自动上传', lost: '这些修改会丢失' }[fate])
    await press('cancel')
    expect([dialog(), log]).toEqual([null, ['shown', 'saving', false]])
  }
  await request(true)
  await press('ok')
  finishSaving('kept')
  await settled()
  await press('ok')
  expect(log.slice(-3)).toEqual(['shown', 'saving', true])
  await request(false)
  finishSaving('lost')
  await settled()
  expect(log.slice(-3)).toEqual(['shown', 'saving', true])
})

test('a close that asks nothing still saves, and once only', async () => {
  await request(false)
  await request(false)
  expect(dialog()).toBeNull()
  finishSaving()
  await settled()
  expect(log).toEqual(['shown', 'saving', 'shown', true])
})

test('a quit while the question stands goes on without its answer', async () => {
  await request(true)
  await request(false)
  expect(dialog()?.textContent).toContain('保存中…')
  expect(log).toEqual(['shown', 'shown', 'saving'])
})

test('no open dialog hides the question', async () => {
  page.draw(
    <>
      <AppCloseConfirmDialog />
      <Modal open className="app-update-modal" title="发现新版本" closable={false} />
    </>,
  )
  await request(true)
  const question = dialog() as Element
  const { x, y, width, height } = question.getBoundingClientRect()
  expect(question.contains(document.elementFromPoint(x + width / 2, y + height / 2))).toBe(true)
})
