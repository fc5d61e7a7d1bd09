import { type ReactNode, useState } from 'react'
import { afterEach, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { type Mounted, mount } from '../../testing/mount'
import { Menu, MenuItem, PointMenu } from './menu'
import { Modal } from './modal'
import { TextInput } from './text-fields'
import { useEscape } from './use-escape'
import { useOpeningFocus } from './use-opening-focus'

let page: Mounted
afterEach(() => page.unmount())

function RenameDialog({ onClose }: { onClose: () => void }) {
  const field = useOpeningFocus<HTMLInputElement>()
  useEscape(onClose)
  return (
    <Modal open title="重命名">
      <TextInput ref={field} aria-label="名称" />
    </Modal>
  )
}

/** A menu whose entry opens a dialog with a field. */
function Renaming({ menu }: { menu: (item: ReactNode) => ReactNode }) {
  const [renaming, setRenaming] = useState(false)
  return (
    <>
      {menu(<MenuItem onSelect={() => setRenaming(true)}>重命名</MenuItem>)}
      {renaming && <RenameDialog onClose={() => setRenaming(false)} />}
    </>
  )
}

function RowWithPointMenu({ item }: { item: ReactNode }) {
  const [at, setAt] = useState<{ x: number; y: number } | null>(null)
  return (
    <>
      <button type="button" onContextMenu={(event) => setAt({ x: event.clientX, y: event.clientY })}>
        素材
      </button>
      <PointMenu at={at} onClose={() => setAt(null)}>
        {item}
      </PointMenu>
    </>
  )
}

const focused = () => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent
const openings = {
  'a button': [
    (item: ReactNode) => <Menu trigger={<button type="button">素材</button>}>{item}</Menu>,
    (opener: HTMLElement) => userEvent.click(opener),
  ],
  'a right click': [
    (item: ReactNode) => <RowWithPointMenu item={item} />,
    (opener: HTMLElement) => userEvent.click(opener, { button: 'right' }),
  ],
} as const

for (const [name, [menu, open]] of Object.entries(openings))
  for (const key of ['pointer', 'keyboard'])
    test(`a dialog from the menu of ${name}, chosen by ${key}: its field has the focus, then what opened the menu`, async () => {
      page = mount(<Renaming menu={menu} />)
      const opener = page.container.querySelector('button') as HTMLElement
      opener.focus()
      await open(opener)
      await expect.poll(() => document.querySelector('[role=menuitem]')).toBeTruthy()
      if (key === 'pointer') await userEvent.click(document.querySelector('[role=menuitem]') as Element)
      else await userEvent.keyboard('{ArrowDown}{Enter}')
      await expect.poll(() => document.querySelector('[role=menu]')).toBeNull()
      await expect.poll(focused).toBe('名称')
      await new Promise((resolve) => setTimeout(resolve, 50))
      expect(focused()).toBe('名称')
      await userEvent.keyboard('{Escape}')
      await expect.poll(focused).toBe('素材')
    })

test('Escape gives the focus back to what a menu at the pointer was opened from', async () => {
  page = mount(<RowWithPointMenu item={<MenuItem onSelect={() => {}}>重命名</MenuItem>} />)
  const opener = page.container.querySelector('button') as HTMLElement
  await userEvent.click(opener, { button: 'right' })
  await expect.poll(() => document.querySelector('[role=menu]')).toBe(document.activeElement)
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => document.activeElement).toBe(opener)
})

test('a choice by pointer leaves no ring on the button, even where nothing had the focus', async () => {
  const chosen: string[] = []
  page = mount(
    <Menu trigger={<button type="button">语言</button>}>
      <MenuItem onSelect={() => chosen.push('English')}>English</MenuItem>
    </Menu>,
  )
  await userEvent.click(page.container.querySelector('button') as HTMLElement)
  await expect.poll(() => document.querySelector('[role=menuitem]')).toBeTruthy()
  await userEvent.click(document.querySelector('[role=menuitem]') as Element)
  await expect.poll(() => document.querySelector('[role=menu]')).toBeNull()
  await expect.poll(() => document.querySelector('button:focus-visible')).toBeNull()
  expect(chosen).toEqual(['English'])
})

test('whoever wants no motion sees a menu in its place, and a page whole, at once', async () => {
  const session = cdp() as unknown as { send: (method: string, values: object) => Promise<unknown> }
  const wish = (value: string) =>
    session.send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-reduced-motion', value }] })
  await wish('reduce')
  try {
    page = mount(
      <Menu trigger={<button type="button">语言</button>}>
        <MenuItem onSelect={() => {}}>English</MenuItem>
      </Menu>,
    )
    const { container } = page
    const button = container.querySelector('button') as HTMLElement
    for (const visibility of ['hidden', 'visible']) {
      container.style.visibility = visibility
      expect(getComputedStyle(button).visibility).toBe(visibility)
    }
    await userEvent.click(button)
    await expect.poll(() => document.querySelector('[role=menu]')).toBeTruthy()
    const motions = document.querySelector('[role=menu]')?.getAnimations({ subtree: true }) ?? []
    expect(motions.filter(({ effect }) => Number(effect?.getComputedTiming().endTime) > 1)).toEqual([])
  } finally {
    // The tests behind this one share its browser.
    await wish('')
  }
})
