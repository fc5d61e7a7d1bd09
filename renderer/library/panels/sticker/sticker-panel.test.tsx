import { afterEach, expect, test } from 'vitest'
import { type FakeBridge, installFakeBridge } from '../../../testing/fake-bridge'
import { type Mounted, mount } from '../../../testing/mount'
import { StickerPanel } from './sticker-panel'

const FIREWORKS = { id: 7, title: '烟花', previewUrl: '', assetUrl: '', categoryName: '节日' }
let bridge: FakeBridge
let page: Mounted
afterEach(() => {
  page.unmount()
  bridge.remove()
})

test('categories and stickers that could not be read at first come with a retry', async () => {
  const refused = { categories: 1, assets: 1 }
  const answer = async <Answer extends object>(member: keyof typeof refused, data: Answer) =>
    refused[member]-- > 0 ? { ok: false as const, error: '忙' } : { ok: true as const, ...data }
  bridge = installFakeBridge({
    sticker: {
      categories: () => answer('categories', { categories: [{ sourceCategoryId: 1, categoryName: '节日' }] }),
      assets: () => answer('assets', { stickers: [FIREWORKS], total: 1 }),
    },
  })
  page = mount(
    <StickerPanel panelLeft={0} panelTop={0} panelWidth={525} panelHeight={530} addedMaterialIds={new Set()} />,
  )
  const retry = () => [...document.querySelectorAll('button')].find((one) => one.textContent === '重试')
  for (const shown of ['节日', '烟花']) {
    await expect.poll(retry).toBeTruthy()
    expect(document.body.textContent).not.toContain(shown)
    retry()?.click()
    await expect.poll(() => document.body.textContent).toContain(shown)
  }
})
