import { useState } from 'react'
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount } from '../../testing/mount'
import { Button } from './button'
import { Field } from './field'
import { Modal } from './modal'
import { RadioGroup, RadioGroupItem } from './radio-group'
import { SelectMenu } from './select-menu'
import { EmptyState } from './states'
import { TextInput } from './text-fields'

let page: Mounted
afterEach(() => page.unmount())

test('a list is chosen from by keyboard: arrows pass over what is disabled, letters jump', async () => {
  const chosen: string[] = []
  const options = [
    { value: 'a', label: 'Arial' },
    { value: 'b', label: 'Bahnschrift', disabled: true },
    { value: 'c', label: 'Calibri' },
    { value: 's', label: 'SimHei' },
  ]
  page = mount(<SelectMenu value="a" options={options} onChange={(value) => chosen.push(value)} aria-label="字体" />)
  const trigger = page.container.querySelector('button') as HTMLElement
  const choose = async (keys: string) => {
    trigger.focus()
    await userEvent.keyboard('{ArrowDown}')
    await expect.poll(() => document.activeElement?.getAttribute('role')).toBe('option')
    await userEvent.keyboard(keys)
    await expect.poll(() => document.querySelector('[role=listbox]')).toBeNull()
  }
  await choose('{ArrowDown}{Enter}')
  await choose('s{Enter}')
  await choose('{ArrowUp}{Escape}')
  expect(chosen).toEqual(['c', 's'])
  expect(document.activeElement).toBe(trigger)
})

test('a group reports the value itself and tells 1 from "1"', () => {
  const chosen: unknown[] = []
  page = mount(
    <RadioGroup<string | number> value={1} onValueChange={(value) => chosen.push(value)}>
      <RadioGroupItem value="1" label="text" />
      <RadioGroupItem value={2} label="number" description="二" />
    </RadioGroup>,
  )
  const [text, number] = page.container.querySelectorAll('input')
  expect([text?.checked, number?.checked]).toEqual([false, false])
  number?.click()
  expect(chosen).toEqual([2])
})

test('a field ties label and error to its control; a button only submits when told to', () => {
  let submits = 0
  page = mount(
    <form
      onSubmit={(event) => {
        event.preventDefault()
        submits++
      }}
    >
      <Field label="手机号" error="请输入正确的手机号">
        <TextInput />
      </Field>
      <Button fontSize={15} style={{ fontSize: 11 }}>
        获取
      </Button>
      <Button type="submit">登录</Button>
    </form>,
  )
  const input = page.container.querySelector('input') as HTMLInputElement
  expect(input.labels?.[0]?.textContent).toBe('手机号')
  expect(document.getElementById(input.getAttribute('aria-describedby') ?? '')?.textContent).toBe('请输入正确的手机号')
  const [plain, submit] = page.container.querySelectorAll('button')
  expect(getComputedStyle(plain as Element).fontSize).toBe('15px')
  plain?.click()
  expect(submits).toBe(0)
  submit?.click()
  expect(submits).toBe(1)
})

test('an empty place trails off in Chinese, once', () => {
  const shown = (title: string) => {
    page = mount(<EmptyState title={title} />)
    const text = page.container.textContent
    page.unmount()
    return text
  }
  expect(['暂无作品哦', '功能开发中哦～', '暂无任务'].map(shown)).toEqual([
    '暂无作品哦～',
    '功能开发中哦～',
    '暂无任务',
  ])
})

test('a tip stands beside its element, inside the window, and leaves with the pointer', async () => {
  page = mount(
    <div data-instant-tip-side="top" style={{ position: 'fixed', top: 0, right: 0 }}>
      <button type="button" data-instant-tip="在播放头处分割（Ctrl K）">
        <span>分割</span>
      </button>
    </div>,
  )
  const tip = () => document.querySelector('.instant-tip')?.getBoundingClientRect()
  await userEvent.hover(page.container.querySelector('span') as Element)
  await expect.poll(tip).toBeTruthy()
  const button = page.container.querySelector('button')?.getBoundingClientRect() as DOMRect
  expect(tip()?.top).toBeGreaterThanOrEqual(button.bottom)
  expect(tip()?.right).toBeLessThanOrEqual(window.innerWidth - 8)
  document.dispatchEvent(new PointerEvent('pointerdown'))
  await expect.poll(tip).toBeUndefined()
})

function Renaming() {
  const [opened, setOpened] = useState(0)
  const [open, setOpen] = useState(false)
  const start = () => {
    setOpened(opened + 1)
    setOpen(true)
  }
  return (
    <>
      <button type="button" onClick={start}>
        {`opened ${opened}`}
      </button>
      <Modal open={open}>
        <TextInput onEnter={() => setOpen(false)} />
      </Modal>
    </>
  )
}

test('Enter that closes a dialog does not press the button that opened it', async () => {
  page = mount(<Renaming />)
  const opener = page.container.querySelector('button') as HTMLElement
  await userEvent.click(opener)
  await userEvent.click(document.querySelector('[role=dialog] input') as Element)
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => document.activeElement).toBe(opener)
  expect([opener.textContent, document.querySelector('[role=dialog]')]).toEqual(['opened 1', null])
})
