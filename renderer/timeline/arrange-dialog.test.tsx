import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { EMPTY_ARRANGE_COUNTS } from '../model/tidy/arrange'
import { type Mounted, mount, settled } from '../testing/mount'
import { ArrangeDialog, ArrangeResultDialog } from './arrange-dialog'

const counts = { ...EMPTY_ARRANGE_COUNTS, emptyTracks: 2, voiceAlignments: 1 }
const onClose = vi.fn()
const onConfirm = vi.fn()
let page: Mounted
const part = (id: string) => document.querySelector<HTMLButtonElement>(`[data-testid=mix-arrange-${id}]`)

beforeEach(() => {
  onClose.mockReset()
  onConfirm.mockReset()
  page = mount(null)
})
afterEach(() => page.unmount())

test('the tidy-up tells what it will do and starts by key', async () => {
  page.draw(<ArrangeDialog open counts={counts} onClose={onClose} onConfirm={onConfirm} />)
  await settled()
  expect(part('issue')?.textContent).toBe('当前问题：检测到 3 个可处理项')
  expect(part('modal')?.querySelectorAll('li')).toHaveLength(5)
  await userEvent.keyboard('{Enter}')
  expect(onConfirm).toHaveBeenCalledExactlyOnceWith()
  part('cancel')?.click()
  document.querySelector<HTMLElement>('.ui-modal__backdrop')?.click()
  expect(onClose).toHaveBeenCalledTimes(2)
  page.draw(<ArrangeDialog open busy counts={counts} onClose={onClose} onConfirm={onConfirm} />)
  expect([part('start')?.disabled, part('cancel')?.disabled]).toEqual([true, true])
})

test('the result names what was repaired', async () => {
  page.draw(<ArrangeResultDialog open counts={counts} onClose={onClose} />)
  await settled()
  expect(document.querySelector('[role=dialog]')?.getAttribute('aria-label')).toBe('整理结果')
  expect(part('result-message')?.textContent).toBe('已处理 3 项问题')
  expect(part('result')?.textContent).toContain('空轨道 2、待对齐口播 1')
  part('result-confirm')?.click()
  expect(onClose).toHaveBeenCalledOnce()
  page.draw(<ArrangeResultDialog open counts={EMPTY_ARRANGE_COUNTS} onClose={onClose} />)
  expect(part('result-message')?.textContent).toBe('当前无问题，无需处理')
})
