import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { UserVoice } from '../../common/records/voice'
import { type FakeBridge, installFakeBridge } from '../testing/fake-bridge'
import { type Mounted, mount, settled } from '../testing/mount'
import { VoiceCloneCreateDialog } from './create-dialog'
import { UserVoicePickerDialog } from './picker-dialog'

const list = vi.fn()
const pickFile = vi.fn()
const createFromFile = vi.fn()
const onClose = vi.fn()
const onPick = vi.fn()
const onCreated = vi.fn()
let bridge: FakeBridge
let page: Mounted

const element = <Found extends HTMLElement>(selector: string, text = ''): Found =>
  [...document.querySelectorAll<Found>(selector)].find(({ textContent }) => textContent.includes(text)) ??
  expect.fail(`no ${selector} ${text}`)
const button = (text: string) => element<HTMLButtonElement>('button', text)
const press = async (target: HTMLElement) => {
  target.click()
  await settled()
}
const voice = (id: number, name: string, fields: Partial<UserVoice> = {}): UserVoice => ({
  ...{ id, name, status: 1, previewTtsStatus: 1 },
  ...fields,
})
const answer = (...voices: UserVoice[]) => ({ voices, defaultPreviewText: '' })

beforeEach(() => {
  for (const mock of [list, pickFile, createFromFile, onClose, onPick, onCreated]) mock.mockReset()
  list.mockResolvedValue(answer())
  pickFile.mockResolvedValue({ ok: true, file: { path: '/录音.wav', name: '录音.wav' } })
  bridge = installFakeBridge({ userVoice: { list, pickFile, createFromFile } })
  page = mount(null)
})
afterEach(() => {
  vi.useRealTimers()
  page.unmount()
  bridge.remove()
})

describe('a new voice', () => {
  beforeEach(async () => {
    page.draw(<VoiceCloneCreateDialog open onClose={onClose} onCreated={onCreated} />)
    await settled()
  })
  const fill = async () => {
    await userEvent.keyboard(' 小林 ')
    await press(element('.voice-clone__sample'))
    await press(element('.check'))
  }

  test('needs a name, a sample and consent; a closed file chooser changes nothing', async () => {
    const start = button('开始克隆')
    await userEvent.keyboard('  ')
    await press(element('.voice-clone__sample'))
    await press(element('.check'))
    expect(start.disabled).toBe(true)
    await userEvent.keyboard('小林')
    await expect.poll(() => start.disabled).toBe(false)
    pickFile.mockResolvedValue({ ok: true, file: null })
    await press(element('.voice-clone__sample'))
    expect(element('.voice-clone__sample').textContent).toContain('录音.wav')
    await press(element('.check'))
    expect(start.disabled).toBe(true)
  })

  test('holds the dialog while it is made, and closes it when it is there', async () => {
    let finish = (_: unknown) => {}
    createFromFile.mockImplementation(() => new Promise((resolve) => (finish = resolve)))
    await fill()
    await userEvent.click(element('.ui-modal input'))
    await userEvent.keyboard('{Enter}')
    await settled()
    expect(createFromFile).toHaveBeenCalledExactlyOnceWith({ path: '/录音.wav', name: '小林' })
    bridge.push('userVoice', 'onProgress', { phase: 'upload', percent: 60, label: '上传参考音…' })
    await settled()
    expect(element('[role=progressbar]').getAttribute('aria-valuenow')).toBe('60')
    expect(button('上传参考音…').disabled).toBe(true)
    await press(element('.ui-modal__backdrop'))
    expect([onClose.mock.calls.length, document.querySelector('button.ui-modal__close')]).toEqual([0, null])
    const made = voice(8, '小林', { status: 0 })
    finish({ ok: true, voice: made })
    await settled()
    expect(onCreated).toHaveBeenCalledWith(made)
    expect(onClose).toHaveBeenCalledOnce()
    expect(element('.app-toast__message').textContent).toBe('已创建克隆音色「小林」')
  })

  test('that fails says why and can be tried again', async () => {
    await fill()
    createFromFile.mockResolvedValueOnce({ ok: false, error: '参考音需 10–60 秒（当前 3.0 秒），推荐 10–15 秒' })
    await press(button('开始克隆'))
    expect(element('.ui-modal [role=alert]').textContent).toContain('当前 3.0 秒')
    createFromFile.mockRejectedValueOnce(
      new Error("Error invoking remote method 'userVoice:create': Error: 登录已失效"),
    )
    await press(button('开始克隆'))
    expect(element('.ui-modal [role=alert]').textContent).toBe('登录已失效')
    expect(button('开始克隆').disabled).toBe(false)
  })
})

describe('choosing a voice', () => {
  const open = async () => {
    page.draw(<UserVoicePickerDialog open onClose={onClose} onPick={onPick} />)
    await settled()
  }
  const names = () => [...document.querySelectorAll('.voice-picker__row strong')].map(({ textContent }) => textContent)
  const radios = () => [...document.querySelectorAll<HTMLInputElement>('[name=user-voice-pick]')]

  test('only ready voices can be taken', async () => {
    const ready = voice(1, '好了', { previewAudioUrl: 'a.mp3' })
    list.mockResolvedValue(
      answer(ready, voice(2, '坏了', { status: 2, previewAudioUrl: 'b.mp3' }), voice(3, '没有样音')),
    )
    await open()
    expect(radios().map(({ disabled }) => disabled)).toEqual([false, true, false])
    const auditions = [...document.querySelectorAll<HTMLButtonElement>('.voice-picker__row button')]
    expect(auditions.map(({ disabled }) => disabled)).toEqual([false, false, true])
    expect(button('确定').disabled).toBe(true)
    await press(radios()[0] as HTMLElement)
    await press(button('确定'))
    expect(onPick).toHaveBeenCalledExactlyOnceWith(ready)
    expect(onClose).toHaveBeenCalledOnce()
  })

  test('a slow answer to an earlier search is dropped', async () => {
    const answers = new Map<string, (value: unknown) => void>()
    list.mockImplementation(({ keyword }) => new Promise((resolve) => answers.set(keyword, resolve)))
    await open()
    await userEvent.keyboard('林')
    await expect.poll(() => answers.has('林')).toBe(true)
    answers.get('林')?.(answer(voice(1, '小林')))
    await settled()
    answers.get('')?.(answer(voice(1, '小林'), voice(2, '别人')))
    await settled()
    expect(names()).toEqual(['小林'])
    expect(element('.voice-picker__list').textContent).not.toContain('加载中')
  })

  test('a voice made on the spot is chosen as soon as it is ready', async () => {
    await open()
    expect(element('.empty').textContent).toContain('还没有可用的音色')
    await press(button('上传音频/视频创建音色'))
    const made = voice(8, '新音色', { status: 0 })
    createFromFile.mockResolvedValue({ ok: true, voice: made })
    await userEvent.keyboard('新音色')
    await press(element('.voice-clone__sample'))
    await press(element('.voice-clone .check'))
    vi.useFakeTimers()
    list.mockResolvedValue(answer(made))
    await press(button('开始克隆'))
    expect(document.querySelector('.voice-clone')).toBeNull()
    const calls = list.mock.calls.length
    for (let looks = 0; looks < 2; looks++) {
      vi.advanceTimersByTime(1500)
      await settled()
    }
    expect([list.mock.calls.length - calls, radios()[0]?.checked]).toEqual([2, false])
    list.mockResolvedValue(answer({ ...made, status: 1, previewTtsStatus: 1 }))
    vi.advanceTimersByTime(1500)
    await settled()
    expect([radios()[0]?.checked, button('确定').disabled]).toEqual([true, false])
    vi.advanceTimersByTime(9000)
    expect(list.mock.calls.length - calls).toBe(3)
  })

  test('a list that fails says why; an old client too', async () => {
    list.mockRejectedValueOnce(new Error('')).mockRejectedValueOnce(new Error('登录已失效'))
    await open()
    expect(element('.empty').textContent).toContain('声音克隆列表加载失败')
    await press(button('刷新'))
    expect(element('.empty').textContent).toContain('登录已失效')
    bridge.remove()
    await press(button('刷新'))
    expect(element('.empty').textContent).toContain('当前客户端版本不支持声音克隆')
  })
})
