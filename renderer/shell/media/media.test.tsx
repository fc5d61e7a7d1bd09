import { afterEach, expect, test } from 'vitest'
import { type Mounted, mount } from '../testing/mount'
import { AnimatedTabPanels } from './animated-tab-panels'
import { formatPlaybackTime } from './preview-player'
import { InspireVideoCover } from './video-cover'

let page: Mounted | undefined
afterEach(() => page?.unmount())

test('switching tabs keeps what was typed in the other panes', () => {
  const tabs = [{ value: 'text' }, { value: 'voice' }]
  const draw = (active: string) => (
    <AnimatedTabPanels active={active} tabs={tabs} style={{ width: 300 }}>
      {(value) => <input aria-label={value} />}
    </AnimatedTabPanels>
  )
  page = mount(draw('text'))
  const input = page.container.querySelector('input') as HTMLInputElement
  input.value = '早晚各两滴'
  page.draw(draw('voice'))
  const hidden = () => [...(page?.container.querySelectorAll('[aria-hidden]') ?? [])].map((pane) => pane.ariaHidden)
  expect(hidden()).toEqual(['true', 'false'])
  expect(page.container.querySelector('input')?.value).toBe('早晚各两滴')
  page.draw(draw('gone'))
  expect(hidden()).toEqual(['true', 'true'])
})

test('tools of a cover never open the card; without a film there is nothing to play', () => {
  const clicks: string[] = []
  const card = (mediaUrl: string, busy = false) => (
    // biome-ignore lint/a11y: stands for the card's own press handler
    <div onClick={() => clicks.push('card')}>
      <InspireVideoCover
        mediaUrl={mediaUrl}
        sideLabel="unused"
        onSideClick={() => clicks.push('unused')}
        sideActions={[{ key: 'copy', label: '裂变', busy, onClick: () => clicks.push('side') }]}
        centerActions={[{ key: 'pro', label: '去专业混剪', onClick: () => clicks.push('centre') }]}
      />
    </div>
  )
  page = mount(card(' '))
  const button = (name: string) => page?.container.querySelector<HTMLButtonElement>(name)
  expect(button('.home-inspire__play-btn')).toBeNull()
  button('.home-inspire__side-item')?.click()
  button('[data-testid=cover-center-action-pro]')?.click()
  page.draw(card('missing.mp4', true))
  button('.home-inspire__side-item')?.click()
  button('.home-inspire__play-btn')?.click()
  expect(clicks).toEqual(['side', 'centre'])
})

test('playing time', () => {
  expect([-1, Number.POSITIVE_INFINITY, 65.9, 3600].map(formatPlaybackTime)).toEqual(['0:00', '0:00', '1:05', '60:00'])
})
