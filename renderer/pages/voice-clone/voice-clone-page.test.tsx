import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { UserVoice } from '../../../common/records/voice'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount, settled } from '../../testing/mount'
import { VoiceClonePage } from './voice-clone-page'

/** A minute of silence, so that a busy machine still finds it playing; the name tells one from another. */
const sound = (name: string) =>
  `data:audio/wav;name=${name};base64,UklGRkW/AgBXQVZFZm10IBAAAAABAAEAuAsAALgLAAABAAgAZGF0YSG/AgCA${'gICA'.repeat(60_000)}`

const list = vi.fn()
const preview = vi.fn()
const remove = vi.fn()
let bridge: FakeBridge
let page: Mounted

const voice = (fields: Partial<UserVoice>): UserVoice => ({
  ...{ id: 1, name: '阿泽', status: 1, previewTtsStatus: 1, previewText: '你好', previewAudioUrl: sound('a') },
  ...fields,
})
const element = (selector: string, text = '') =>
  [...document.querySelectorAll<HTMLElement>(selector)].find(({ textContent }) => textContent.includes(text)) ??
  expect.fail(`no ${selector} ${text}`)
const press = async (target: HTMLElement) => {
  await userEvent.click(target)
  await settled()
}
const listen = () => element('.ui-modal__footer .wb-btn-primary')
const toast = () => document.querySelector('.app-toast__message')?.textContent
const open = async (...voices: UserVoice[]) => {
  list.mockResolvedValue({ voices, defaultPreviewText: '' })
  page = mount(<VoiceClonePage />)
  await settled()
}

beforeEach(() => {
  bridge = installFakeBridge({ userVoice: { list, preview, remove } })
})
afterEach(() => {
  page.unmount()
  bridge.remove()
  vi.restoreAllMocks()
  vi.resetAllMocks()
})

test('only a ready voice opens, also one whose sample failed', async () => {
  await open(
    voice({ id: 1, name: '克隆中', status: 0 }),
    voice({ id: 2, name: '坏了', status: 2, failReason: '噪音太大' }),
    voice({ id: 3, name: '没有样音', previewTtsStatus: 2, previewAudioUrl: '' }),
  )
  const art = [...document.querySelectorAll('.voice-card__art')]
  expect(art.map(({ textContent }) => textContent)).toEqual(['配音中…', '克隆失败噪音太大', '试听失败'])
  for (const name of ['克隆中', '坏了']) element('.voice-card__main', name).click()
  await settled()
  expect(document.querySelector('[role=dialog]')).toBeNull()
  await press(element('.voice-card__main', '没有样音'))
  expect(element('[role=dialog]').textContent).toContain('声音试听')
})

test('a known text plays and pauses; a new one is spoken first and then plays', async () => {
  await open(voice({}))
  await press(element('.voice-card__main'))
  await press(listen())
  await expect.poll(() => listen().textContent).toBe('播放中')
  await press(listen())
  await expect.poll(() => listen().textContent).toBe('试听')
  expect(preview).not.toHaveBeenCalled()

  const text = element('textarea')
  await userEvent.fill(text, '   ')
  await press(listen())
  expect([toast(), preview.mock.calls.length]).toEqual(['请先输入试听文本', 0])
  await userEvent.fill(text, ' 换季 ')
  preview.mockRejectedValueOnce(new Error("Error invoking remote method 'userVoice:preview': Error: 服务繁忙"))
  await press(listen())
  expect(element('[role=dialog] [role=alert]').textContent).toBe('服务繁忙')
  preview.mockResolvedValue({ voice: voice({ previewText: '换季', previewAudioUrl: sound('b') }) })
  await press(listen())
  expect([toast(), preview.mock.lastCall]).toEqual(['试听配音完成', [{ id: 1, text: '换季' }]])
  await expect.poll(() => listen().textContent).toBe('播放中')
  await press(listen())
  expect(preview).toHaveBeenCalledTimes(2)
})

test('an answer after the dialog was closed does not open it again, but is there at the next opening', async () => {
  await open(voice({}))
  await press(element('.voice-card__main'))
  await userEvent.fill(element('textarea'), '换季')
  let finish = (_: unknown) => {}
  preview.mockReturnValue(new Promise((resolve) => (finish = resolve)))
  await press(listen())
  await press(element('.ui-modal__footer button', '关闭'))
  const changed = voice({ previewText: '换季', previewAudioUrl: sound('b') })
  list.mockResolvedValue({ voices: [changed], defaultPreviewText: '' })
  finish({ voice: changed })
  await settled()
  expect(document.querySelector('[role=dialog]')).toBeNull()
  await press(element('.voice-card__main'))
  expect((element('textarea') as HTMLTextAreaElement).value).toBe('换季')
})

test('a sound that may not be worked on plays plainly; one that is gone says so', async () => {
  const refuse = () => {
    throw new DOMException('', 'SecurityError')
  }
  vi.spyOn(AudioContext.prototype, 'createMediaElementSource').mockImplementation(refuse)
  await open(voice({}), voice({ id: 2, name: '丢了', previewAudioUrl: '/missing.mp3' }))
  await press(element('.voice-card__main', '阿泽'))
  await press(listen())
  await expect.poll(() => listen().textContent).toBe('播放中')
  await press(element('.ui-modal__close'))
  await press(element('.voice-card__main', '丢了'))
  await expect.poll(() => element('[role=dialog]').textContent).toContain('试听音频播放失败，请稍后重试或先下载')
})

test('a voice is deleted only after a yes, and closing the question does not seem to stop that', async () => {
  await open(voice({}))
  await press(element('.voice-card__delete'))
  expect(element('[role=dialog]').textContent).toContain('确定删除音色「阿泽」？删除后不可恢复。')
  await userEvent.keyboard('{Escape}')
  expect(remove).not.toHaveBeenCalled()
  await press(element('.voice-card__delete'))
  list.mockResolvedValue({ voices: [], defaultPreviewText: '' })
  let finish = () => {}
  remove.mockReturnValue(new Promise<void>((resolve) => (finish = resolve)))
  await press(element('.ui-modal .wb-btn-danger'))
  await userEvent.keyboard('{Escape}')
  element('[role=dialog]')
  finish()
  await settled()
  expect([remove.mock.calls, toast()]).toEqual([[[1]], '音色已删除'])
  expect(element('.voice-grid__empty').textContent).toContain('还没有克隆声音')
})
