/*
 * Runs the feedback dialog in a real browser page against a fake bridge. Each test starts with the
 * dialog mounted and open, and works on it through clicks, key strokes and paste events. The
 * helpers read the result from the document: picture names from `title` attributes, messages from
 * the toast. The system clipboard answers only when a test calls `answerClipboard`, which lets a
 * test decide what happens before the answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { ImageBytes } from '../../../common/records/core'
import type { IpcResult } from '../../../common/result'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount, settled } from '../../testing/mount'
import { FeedbackDialog, openFeedbackDialog } from './feedback-dialog'

let bridge: FakeBridge
let page: Mounted
/**
 * Set anew by each clipboard read, so it has to be called after the paste that starts the read.
 */
let answerClipboard: (answer: IpcResult<ImageBytes | null>) => void
const submit = vi.fn()
const pickImages = vi.fn()

const picture = (name: string, bytes = 3, type = 'image/png') => new File([new Uint8Array(bytes)], name, { type })
const images = () => [...document.querySelectorAll<HTMLElement>('.feedback__image > [title]')].map(({ title }) => title)
const toast = () => document.querySelector('.app-toast__message')?.textContent
const confirm = () => document.querySelector<HTMLElement>('.ui-modal__actions > :last-child')?.click()
/**
 * The pictures come without a type, so the dialog has to tell it from the ending of the name.
 */
const pick = async (...names: string[]) => {
  const data = names.map((name) => ({ name, mime: '', bytes: new Uint8Array(3) }))
  pickImages.mockResolvedValueOnce({ ok: true, data })
  document.querySelector<HTMLElement>('.feedback__add')?.click()
  await settled()
}
/**
 * Sends the event from the focused element and lets it bubble. The result tells whether the dialog
 * took the paste over (true) or left it to the browser (false).
 */
const paste = (fill: (data: DataTransfer) => unknown) => {
  const clipboardData = new DataTransfer()
  fill(clipboardData)
  const event = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData })
  document.activeElement?.dispatchEvent(event)
  return event.defaultPrevented
}

beforeEach(async () => {
  submit.mockReset()
  const readClipboardImage = () =>
    new Promise<IpcResult<ImageBytes | null>>((resolve) => {
      answerClipboard = resolve
    })
  bridge = installFakeBridge({ feedback: { submit, pickImages, readClipboardImage } })
  page = mount(<FeedbackDialog />)
  await settled()
  openFeedbackDialog()
  await settled()
})
afterEach(() => {
  page.unmount()
  bridge.remove()
})

test('of too many pictures the first ones are taken, those that cannot be used are left out', async () => {
  await pick('1.png', 'a.PNG')
  // Two of six places are filled, so only the first four of these eight are looked at. The heic
  // has the wrong format and the second is over 8 MB, which leaves 3.webp and 4.bmp. The places of
  // refused pictures are not given to 5 to 8.
  const pasted = [
    picture('照片.heic', 3, 'image/heic'),
    picture('大.png', 9 * 1024 * 1024),
    picture('3.webp', 3, 'image/webp'),
    picture('4.bmp', 3, 'image/x-ms-bmp'),
    ...['5', '6', '7', '8'].map((name) => picture(name)),
  ]
  paste((data) => pasted.map((file) => data.items.add(file)))
  await expect.poll(images).toEqual(['1.png', 'a.PNG', '3.webp', '4.bmp'])
  // The last of three messages, after the ones on the limit and on the format.
  expect(toast()).toBe('单张图片不能超过8MB')
})

test('a pasted picture joins the report, text goes into the field, an empty paste asks the system', async () => {
  expect(paste((data) => data.items.add(picture('截图.png')))).toBe(true)
  await expect.poll(images).toEqual(['截图.png'])
  expect(paste((data) => data.setData('text/plain', '导出后没有声音'))).toBe(false)
  expect(paste(() => {})).toBe(true)
  await settled()
  answerClipboard({ ok: true, data: { name: 'clipboard-1.png', mime: 'image/png', bytes: new Uint8Array(3) } })
  await expect.poll(images).toEqual(['截图.png', 'clipboard-1.png'])
})

test('a picture that comes after the report was closed is not in the next one', async () => {
  // Starts a clipboard read that stays open while the report is closed and a new one begins.
  paste(() => {})
  await settled()
  document.querySelector<HTMLElement>('.ui-modal__close')?.click()
  await settled()
  openFeedbackDialog()
  await settled()
  answerClipboard({ ok: true, data: { name: 'clipboard-1.png', mime: 'image/png', bytes: new Uint8Array(3) } })
  // Additions wait for one another, so this picture can only join once the clipboard has been
  // answered.
  await pick('新.png')
  await expect.poll(images).toEqual(['新.png'])
})

test('a failed report keeps everything for another try', async () => {
  confirm()
  await expect.poll(toast).toBe('请填写问题描述')
  // Typed without a click first, which works only if the field has the focus on opening.
  await userEvent.keyboard(' 导出后没有声音 ')
  await pick('截图.png')
  await expect.poll(images).toEqual(['截图.png'])
  submit
    .mockResolvedValueOnce({ ok: false, error: '提交过于频繁' })
    .mockResolvedValueOnce({ ok: true, data: { id: 1 } })
  confirm()
  await expect.poll(toast).toBe('提交过于频繁')
  expect(images()).toEqual(['截图.png'])
  // Sent again with nothing entered anew, so text and picture must have outlived the failure.
  confirm()
  await expect.poll(toast).toBe('反馈已提交，感谢你的反馈')
  // The text is trimmed, and the picture goes without its id and preview address.
  expect(submit).toHaveBeenLastCalledWith({
    content: '导出后没有声音',
    images: [{ name: '截图.png', mime: 'image/png', bytes: new Uint8Array(3) }],
  })
  openFeedbackDialog()
  await settled()
  expect([images(), document.querySelector('textarea')?.value]).toEqual([[], ''])
})
