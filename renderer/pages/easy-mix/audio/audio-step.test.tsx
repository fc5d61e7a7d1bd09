import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { LibraryItem, LibraryQuery } from '../../../../common/records/cloud'
import { type FakeBridge, installFakeBridge } from '../../../testing/fake-bridge'
import { type Mounted, mount, settled } from '../../../testing/mount'
import { type EasyMixChoices, NO_CHOICES } from '../saving/choices'
import type { OpenTask } from '../saving/open-task'
import { AudioStep } from './audio-step'
import { useAuditionPlayer } from './use-audition-player'

const song = (id: string, name: string): LibraryItem => ({ id, name, file: `https://music/${id}.mp3`, duration: 40.4 })
const catalogue = {
  scenes: [{ scene: 6, sceneName: '短视频配音' }],
  voices: [
    { voiceId: 1, voiceName: '晓晴', scene: 6, sceneName: '短视频配音' },
    { voiceId: 2, voiceName: '阿澈', scene: 2, sceneName: '童声' },
  ],
}

let bridge: FakeBridge
let page: Mounted
let chosen: EasyMixChoices
/** Each search waits until the test answers it. */
let searches: { query: LibraryQuery; answer: (items: LibraryItem[]) => void; refuse: () => void }[]

function Step() {
  const [choices, setChoices] = useState(NO_CHOICES)
  chosen = choices
  const [task] = useState(() => ({ changeChoices: setChoices }) as unknown as OpenTask)
  return <AudioStep {...{ task, choices, catalogue }} player={useAuditionPlayer('easy-mix:1')} bgmVolume={0.5} />
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  searches = []
  const list = (query: LibraryQuery) =>
    new Promise<never>((resolve) => {
      const answer = (items: LibraryItem[]) =>
        resolve({ ok: true, tagLabels: ['轻快', 'VLOG'], page: { items, total: 0, page: 1, pageSize: 10 } } as never)
      searches.push({ query, answer, refuse: () => resolve({ ok: false, error: '网络波动' } as never) })
    })
  bridge = installFakeBridge({ library: { list } })
  page = mount(<Step />)
})
afterEach(() => {
  page.unmount()
  bridge.remove()
  vi.useRealTimers()
})

const rows = (attribute: string) =>
  [...page.container.querySelectorAll(`[${attribute}]`)].map((row) => row.getAttribute(attribute))
const click = async (testId: string) => {
  page.container.querySelector<HTMLElement>(`[data-testid="${testId}"]`)?.click()
  await settled()
}

test('one search for quick typing; a late answer gives way; chosen music stays on top', async () => {
  await vi.advanceTimersByTimeAsync(350)
  searches[0]?.answer([song('a', '晨光'), song('b', '雨后')])
  await settled()
  expect(rows('data-bgm-id')).toEqual(['a', 'b'])
  await click('easy-mix-bgm-add-b')
  expect(chosen.selectedBgmById.b).toMatchObject({ name: '雨后', durationSeconds: 40.4, source: 'catalog' })

  const field = page.container.querySelector<HTMLInputElement>('[data-testid="easy-mix-bgm-search"]')
  await userEvent.type(field as HTMLInputElement, 'abc')
  await vi.advanceTimersByTimeAsync(350)
  await userEvent.keyboard('{Enter}')
  expect(searches.slice(1).map(({ query }) => query)).toEqual([
    { kind: 'music', keyword: 'abc', mood: 'VLOG', tag: 'VLOG' },
    { kind: 'music', keyword: 'abc', mood: 'VLOG', tag: 'VLOG' },
  ])
  searches[2]?.answer([song('c', '新的')])
  await settled()
  searches[1]?.answer([song('d', '旧的')])
  await settled()
  expect(rows('data-bgm-id')).toEqual(['b', 'c'])
})

test('a library that can not be reached is no empty one', async () => {
  await vi.advanceTimersByTimeAsync(350)
  searches[0]?.refuse()
  await settled()
  const failure = page.container.querySelector('[role="alert"]')
  failure?.querySelector('button')?.click()
  await settled()
  searches[1]?.answer([song('a', '晨光')])
  await settled()
  expect([rows('data-bgm-id'), page.container.querySelector('[role="alert"]')]).toEqual([['a'], null])
})

test('a chip leads to its voice, whatever hides it, and asks before it goes', async () => {
  expect(rows('data-voice-id')).toEqual(['1'])
  await click('easy-mix-voice-scene-all')
  await click('easy-mix-voice-add-2')
  await click('easy-mix-voice-scene-6')
  expect(rows('data-voice-id')).toEqual(['1'])
  await click('easy-mix-voice-pick-2')
  expect(page.container.querySelector('.easy-mix-audio.is-located')?.getAttribute('data-voice-id')).toBe('2')

  await click('easy-mix-voice-remove-2')
  expect(chosen.selectedVoiceIds).toEqual([2])
  await userEvent.keyboard('{Enter}')
  expect(chosen.selectedVoiceIds).toEqual([])
})
