import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { setActivePage } from '../../../shell/active-page'
import { type Mounted, mount, settled } from '../../../testing/mount'
import { ShotComparePanel } from './compare-panel'
import type { SplitChrome } from './use-compare'

const word = (text: string, begin: number, end: number) => ({ text, begin_time: begin, end_time: end })
const PAGE = 'easy-mix:1'
const FILM = new URL('../../../shell/samples/inspire-1-product.mp4', import.meta.url).href

let page: Mounted
let chrome: SplitChrome | null
const turn = vi.fn()
const confirm = vi.fn()

beforeEach(() => {
  vi.clearAllMocks()
  setActivePage(PAGE)
  page = mount(
    <>
      <input aria-label="别处" />
      <ShotComparePanel
        pageKey={PAGE}
        originalUrl={FILM}
        originalAspectRatio={9 / 16}
        startMs={1000}
        endMs={2600}
        shotLabel="分镜2"
        shotIndex={1}
        shotCount={3}
        scriptText="今天💙天气很好"
        rewriteTexts={['今天💙天气很好']}
        asrJson={{ words: [word('今天💙', 1000, 1400), word('天气', 1500, 1900), word('很好', 2000, 2600)] }}
        spriteUrl=""
        indexJson=""
        localVideos={[]}
        onClose={() => turn('close')}
        onPrevShot={() => turn('previous')}
        onNextShot={() => turn('next')}
        onDeleteShot={() => {}}
        onRemoveLocal={() => {}}
        onSplitConfirm={confirm}
        onSplitChromeChange={(next) => {
          chrome = next
        }}
        onMixDragOver={() => {}}
        onMixDragLeave={() => {}}
        onMixDrop={() => {}}
      />
    </>,
  )
})
afterEach(() => {
  page.unmount()
  setActivePage(null)
})

test('keys page through the shots, but not while somebody types or another page shows', async () => {
  await userEvent.keyboard('{ArrowRight}{ArrowLeft}')
  expect(turn.mock.calls.flat()).toEqual(['next', 'previous'])
  page.container.querySelector('input')?.focus()
  await userEvent.keyboard('{ArrowRight}{Escape}')
  page.container.querySelector('input')?.blur()
  setActivePage('home')
  await userEvent.keyboard('{ArrowRight}{Escape}')
  expect(turn).toHaveBeenCalledTimes(2)
})

test('a dialog above the panel has the keys for itself', async () => {
  const close = vi.fn()
  const dialog = mount(
    <ConfirmDialog title="删除素材" confirmLabel="删除" onClose={close} onConfirm={() => {}}>
      确定删除吗？
    </ConfirmDialog>,
  )
  await userEvent.keyboard('{ArrowRight}{Escape}')
  expect([close.mock.calls.length, turn.mock.calls.length]).toEqual([1, 0])
  dialog.unmount()
  await userEvent.keyboard('{Escape}')
  expect(turn.mock.calls.flat()).toEqual(['close'])
})

const press = async (part: string) => {
  page.container.querySelector<HTMLElement>(`[data-testid="voiceover-preview-script-${part}"]`)?.click()
  await settled()
}

test('a cut is chosen between characters, told in units of the text, and taken back by the same click', async () => {
  expect(chrome).toBeNull()
  // Behind 今, 天 and the heart, which takes two units.
  await press('gap-3')
  expect(chrome).toMatchObject({ canConfirm: true, confirming: false })
  chrome?.onConfirm()
  expect(confirm).toHaveBeenCalledWith(4)
  await press('char-2')
  expect(chrome).toBeNull()
  await press('gap-end')
  expect(chrome).toBeNull()
  expect(document.querySelector('.app-toast__message')?.textContent).toBe('请选择有效分割位置')
})

test('the script follows the picture again when a cut is taken back while one of its halves plays', async () => {
  await press('gap-3')
  page.container.querySelector('video')?.dispatchEvent(new Event('play'))
  await settled()
  chrome?.onRestore()
  await settled()
  const strip = page.container.querySelector('[data-testid=sprite-filmstrip-track]') ?? expect.fail('There is no strip')
  const { right: clientX, top: clientY } = strip.getBoundingClientRect()
  const goToEnd = () => {
    strip.dispatchEvent(new PointerEvent('pointerdown', { clientX, clientY, bubbles: true }))
    window.dispatchEvent(new PointerEvent('pointerup'))
    return page.container.querySelectorAll('.is-played').length
  }
  // Nothing can be sought before the film is open.
  await expect.poll(goToEnd).toBe(7)
})
