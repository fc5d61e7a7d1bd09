/*
 * Checks in a real browser how dialogs and menus behave above pages: which page's overlay can be
 * seen and hit, what closes a dialog, how it gets its name, and where the focus goes. Each test
 * mounts its own tree into the shared variable and may redraw it; the hook after each test
 * unmounts it and resets the active page. Real layout matters here, since several checks ask for
 * visibility or positions.
 */
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount, settled } from '../../testing/mount'
import { Button } from './button'
import { Menu, MenuItem, PointMenu } from './menu'
import { Modal } from './modal'
import { PageOverlayScope, setActiveOverlayPage } from './page-overlay'
import { TextInput } from './text-fields'

let page: Mounted | undefined
afterEach(() => {
  // The active page is kept at module level and outlives the tree, so without the reset the next
  // test would start with this one's page.
  page?.unmount()
  setActiveOverlayPage(null)
})

const rootOf = (key: string) => document.querySelector<HTMLElement>(`[data-page-overlay="${key}"]`)
/**
 * The element that would receive a click in the middle of the window, which tells more than
 * whether the dialog is in the document.
 */
const topmost = () => document.elementFromPoint(window.innerWidth / 2, window.innerHeight / 2)

test('a hidden page keeps its dialog as it was, unseen and out of the way', async () => {
  setActiveOverlayPage('mix-edit:1')
  page = mount(
    <>
      <PageOverlayScope page="mix-edit:1">
        <Modal open title="重命名">
          <TextInput aria-label="名称" />
        </Modal>
      </PageOverlayScope>
      <PageOverlayScope page="mix-edit:2">{null}</PageOverlayScope>
    </>,
  )
  const input = rootOf('mix-edit:1')?.querySelector('input') as HTMLInputElement
  await userEvent.fill(input, '换季修护')
  expect(rootOf('mix-edit:1')?.contains(topmost())).toBe(true)

  // Nothing is redrawn here: the switch only changes a data attribute on the roots, which is why
  // the typed text can survive it.
  setActiveOverlayPage('mix-edit:2')
  expect(rootOf('mix-edit:1')?.contains(topmost())).toBe(false)
  expect(input.checkVisibility({ visibilityProperty: true })).toBe(false)

  setActiveOverlayPage('mix-edit:1')
  expect(rootOf('mix-edit:1')?.contains(topmost())).toBe(true)
  expect(input.value).toBe('换季修护')

  page.draw(null)
  // An overlay root is removed in a microtask after its last scope goes, so the check has to wait.
  await settled()
  expect(document.querySelector('.page-overlay-root')).toBeNull()
})

test('only a closable dialog closes by its backdrop or button, and a null footer is still drawn', async () => {
  let closed = 0
  const close = () => closed++
  page = mount(<Modal open title="上传中" closable={false} onClose={close} footer={null} />)
  const backdrop = () => document.querySelector('.ui-modal__backdrop') as HTMLElement
  backdrop().click()
  // A dialog that cannot be closed keeps a span of the same class in the cross's place, hence the
  // tag name in the selector.
  expect(document.querySelector('button.ui-modal__close')).toBeNull()
  expect(document.querySelector('.ui-modal__footer')).not.toBeNull()
  page.draw(<Modal open title="上传中" closeOnBackdrop={false} onClose={close} />)
  backdrop().click()
  // Neither backdrop click counts: the first dialog is not closable, the second has
  // closeOnBackdrop off.
  expect(closed).toBe(0)
  document.querySelector<HTMLElement>('button.ui-modal__close')?.click()
  page.draw(<Modal open title="上传中" onClose={close} />)
  backdrop().click()
  // One from the cross of the second dialog, one from the backdrop of the third. The dialogs stay
  // up throughout because open never changes.
  expect(closed).toBe(2)
})

test('a dialog above another goes by its own title', () => {
  page = mount(
    <>
      <Modal open title="创建克隆声音" />
      <Modal open title="声音克隆协议" />
    </>,
  )
  // Follows the ids as a screen reader would. If both dialogs used the same id, the lookup would
  // find the first title twice.
  const names = [...document.querySelectorAll('[role=dialog]')].map(
    (dialog) => document.getElementById(dialog.getAttribute('aria-labelledby') ?? '')?.textContent,
  )
  expect(names).toEqual(['创建克隆声音', '声音克隆协议'])
})

test('menus open by key, act, give the focus back, and are dark where their surface is', async () => {
  const chosen: string[] = []
  const items = (
    <>
      <MenuItem onSelect={() => chosen.push('rename')}>重命名</MenuItem>
      <MenuItem disabled onSelect={() => chosen.push('move')}>
        移动到
      </MenuItem>
      <MenuItem danger onSelect={() => chosen.push('delete')}>
        删除
      </MenuItem>
    </>
  )
  // The test owns the position: closing the point menu redraws the tree with null, and that takes
  // the menu away.
  const draw = (at: { x: number; y: number } | null) => (
    <div className="ui-dark" style={{ height: 200 }}>
      <Menu trigger={<Button>更多</Button>}>{items}</Menu>
      <PointMenu at={at} onClose={() => page?.draw(draw(null))}>
        {items}
      </PointMenu>
    </div>
  )
  page = mount(draw(null))
  const trigger = page.container.querySelector('button') as HTMLElement
  trigger.focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => document.activeElement?.textContent).toBe('重命名')
  // The class is looked for on the menu itself, so merely lying inside the dark box would not
  // pass.
  expect(document.querySelector('.menu')?.classList.contains('ui-dark')).toBe(true)
  await userEvent.keyboard('{ArrowDown}')
  // One press goes from the first item to the third, past the disabled one.
  await expect.poll(() => document.activeElement?.textContent).toBe('删除')
  await userEvent.keyboard('{Enter}')
  expect(chosen).toEqual(['delete'])
  await expect.poll(() => document.activeElement).toBe(trigger)

  page.draw(draw({ x: 40, y: 120 }))
  // The menu's left edge must match the x of the given point.
  await expect.poll(() => document.querySelector('.menu')?.getBoundingClientRect().left).toBe(40)
  expect(document.querySelector('.menu')?.classList.contains('ui-dark')).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => document.querySelector('.menu')).toBeNull()
  // The trigger did not open this menu; it gets the focus back because it held it before.
  expect(document.activeElement).toBe(trigger)
})
