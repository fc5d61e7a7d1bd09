/*
 * Drives the panel, and in one test the drawer around it, in a real browser page. `edit` mounts
 * the panel, and `rules` presses confirm and returns what was handed back last, so most checks
 * compare results rather than inner state. `confirmed` is emptied before each test and the page
 * unmounted after it. Elements are found by test id or by their Chinese accessible names, so the
 * tests rely on that locale being the one in use.
 */
import { flushSync } from 'react-dom'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount } from '../../../testing/mount'
import { BACKGROUND_CHOICES, EFFECT_CHOICES, SOLID_COLOR_CHOICES, VOICE_CHOICES } from './choice-catalogues'
import { createDefaultMixSettings, type MixRulesSettings } from './mix-rules'
import { MixSettingsDrawer } from './mix-settings-drawer'
import { MixSettingsPanel } from './mix-settings-panel'

let page: Mounted
let confirmed: MixRulesSettings[]
beforeEach(() => {
  confirmed = []
})
afterEach(() => page.unmount())

/**
 * Fails the test when nothing matches, so callers needn't check for null. With several matches the
 * first in the document counts.
 */
const find = <Found extends HTMLElement>(selector: string) =>
  page.container.querySelector<Found>(selector) ?? expect.fail(`Nothing is ${selector}`)
const byId = (id: string) => find(`[data-testid="${id}"]`)
const named = <Found extends HTMLElement = HTMLElement>(label: string) => find<Found>(`[aria-label="${label}"]`)
/**
 * `flushSync` makes React render before it returns, so the next line can already read the result.
 * An undefined target is passed over without a click.
 */
const click = (target: HTMLElement | undefined) => flushSync(() => target?.click())
const openTab = (tab: string) => click(byId(`settings-nav-${tab}`))
const currentTab = () => byId('mix-preview-panel').dataset.panelTab
/**
 * Gives the labels of the pressed tiles in the order of the page, which can differ from the order
 * in which they were picked.
 */
const pressed = (prefix: string) =>
  [...page.container.querySelectorAll(`[data-testid^="${prefix}"][aria-pressed="true"]`)].map((tile) =>
    tile.getAttribute('aria-label'),
  )
const counted = () => find('.mix-settings-row--all .num').textContent

const edit = (value = createDefaultMixSettings()) => {
  page = mount(<MixSettingsPanel value={value} onCancel={() => {}} onConfirm={(edited) => confirmed.push(edited)} />)
}
/** The rules as they would be handed back now. */
const rules = (): MixRulesSettings => {
  // Confirming doesn't close the panel here, because the handler given by `edit` just records the
  // rules. A test can therefore call this again after further edits.
  click(byId('settings-confirm'))
  return confirmed.at(-1) ?? expect.fail('nothing was handed back')
}

test('the catalogues name every choice once', () => {
  edit()
  const catalogues = [VOICE_CHOICES, BACKGROUND_CHOICES, SOLID_COLOR_CHOICES, EFFECT_CHOICES]
  expect(catalogues.map((ids) => [ids.length, ids[0], ids.at(-1)])).toEqual([
    [42, '13:463', '13:545'],
    [4, '13:617', '13:620'],
    [64, '13:690', '13:753'],
    [19, '13:864', '13:918'],
  ])
  // 42 + 4 + 64 + 19 = 129, so the set reaches this size only if no id occurs twice, within one
  // catalogue or across them.
  expect(new Set(catalogues.flat()).size).toBe(129)
})

// Each round opens the drawer, turns shuffling on, moves to another tab and leaves by one way out.
// Reopening must show the main tab again and the shuffle switch as that way out should have left
// it. Confirm comes last, since it leaves the switch on and the click of a following round would
// turn it off.
test('edits are kept on confirm and dropped on every other way out', () => {
  let open = true
  const draw = () =>
    page.draw(
      <MixSettingsDrawer
        open={open}
        onClose={() => {
          // Changes just the variable; the drawer sees it at the next `draw()`, which is why one
          // follows each click that closes.
          open = false
        }}
      />,
    )
  page = mount(null)
  const shuffle = () => named('无序混剪素材').ariaChecked
  for (const [close, kept] of [
    ['[data-testid="settings-cancel"]', 'false'],
    ['[aria-label="关闭混剪设置"]', 'false'],
    ['.mix-settings-drawer__veil', 'false'],
    ['[data-testid="settings-confirm"]', 'true'],
  ] as const) {
    open = true
    draw()
    expect(currentTab()).toBe('main')
    click(named('无序混剪素材'))
    openTab('voice')
    click(find(close))
    draw()
    expect(page.container.querySelector('.mix-settings')).toBeNull()
    open = true
    draw()
    expect(shuffle()).toBe(kept)
    click(byId('settings-cancel'))
    draw()
  }
})

test('what is handed back shares nothing with what was given', () => {
  const value = createDefaultMixSettings()
  // A deep snapshot is needed: comparing `value` with itself would pass even if the panel had
  // changed it.
  const given = structuredClone(value)
  edit(value)
  const same = rules()
  expect(same).toEqual(value)
  // Damages the rules handed back, in a nested list and a nested record. If either were shared,
  // the damage would show in `value` or in the next result.
  same.voiceIds.length = 0
  same.checks.musicLoop = false
  expect([value, rules()]).toEqual([given, given])
})

test('a row takes all dedupe checks at once, and no others; its tab need not be on', () => {
  edit()
  openTab('restore')
  const all = () => named<HTMLInputElement>('全选智能去重选项').checked
  for (const name of ['随机旋转', '随机放大', '随机位移', '随机字幕位置', '随机视频开头', '随机变速', '去片尾'])
    click(named(name))
  // Seven of the eight dedupe checks are on now and the mask is left out, so the box for all of
  // them stays off.
  expect([all(), counted()]).toEqual([false, '已选择 7 个'])
  // Clicks the count rather than the box: the row is a label, so the click is passed on to the box
  // in it.
  click(find('.mix-settings-row--all .num'))
  expect([all(), counted()]).toEqual([true, '已选择 8 个'])
  click(named('全选智能去重选项'))
  expect([all(), counted()]).toEqual([false, '已选择 0 个'])
  const { checks, switches } = rules()
  // The music checks sit in the same record as the dedupe checks and must come through unchanged,
  // as must the switch that enables the tab.
  expect([checks.musicLoop, checks.musicStartAtShot, switches.restoreEnabled]).toEqual([true, false, false])
})

// An empty text counts as 0, and so does "abc", which parses to NaN. -5 and 250 are clamped to the
// nearest end of 0 to 100, while 37.5 is within it and stays as typed.
test.each([
  ['', 0, '0'],
  ['-5', 0, '0'],
  ['250', 100, '100'],
  ['37.5', 37.5, '37.5'],
  ['abc', 0, '0'],
])('"%s" as weight of the music counts as %d', async (text, weight, shown) => {
  edit()
  openTab('music')
  const field = named<HTMLInputElement>('音乐权重')
  await userEvent.fill(field, text)
  expect([rules().musicWeight, field.value]).toEqual([weight, shown])
})

test('a share can be typed key by key, stepped and slid', async () => {
  edit()
  openTab('effect')
  const field = named<HTMLInputElement>('特效强度')
  const slider = named<HTMLInputElement>('效果调整滑块')
  await userEvent.clear(field)
  // The field passes through "1", "12" and "12." on the way. "12." has to stay on show although it
  // counts as 12, or the 5 would make it 125. The first key replaces the 0 that the cleared field
  // shows, as that 0 is selected.
  await userEvent.keyboard('12.5')
  expect([field.value, rules().effectStrength]).toEqual(['12.5', 12.5])
  await userEvent.click(field)
  await userEvent.keyboard('{ArrowUp}')
  // One step up adds 1 and keeps the fraction: 12.5 becomes 13.5. The slider shows the same stored
  // number.
  expect([field.value, slider.ariaValueNow]).toEqual(['13.5', '13.5'])
  await userEvent.fill(slider, '0')
  expect([field.value, rules().effectStrength]).toEqual(['0', 0])
})

test('voices are picked in order; all of them at once replace what was there', () => {
  edit({ ...createDefaultMixSettings(), voiceIds: ['13:463', '13:465', '13:467', 'gone'] })
  openTab('voice')
  // `gone` is in no catalogue, so it has no tile to press, yet it is counted: three tiles, four
  // chosen.
  expect([pressed('settings-chip-'), counted()]).toEqual([['音色 1', '音色 2', '音色 3'], '已选择 4 个'])
  click(named('音色 5'))
  click(named('音色 1'))
  // A newly picked voice goes to the end and a dropped one leaves the others in their order. The
  // unknown id stays until all voices are taken at once, which replaces the whole list.
  expect(rules().voiceIds).toEqual(['13:465', '13:467', 'gone', '13:471'])
  click(named('全选口播音色'))
  expect(rules().voiceIds).toEqual(VOICE_CHOICES)
  click(find('.mix-settings-row--all'))
  expect(rules().voiceIds).toEqual([])
})

test('the background modes lead to pictures or colours; one colour at most, or all', async () => {
  edit()
  openTab('bg')
  const mode = (name: string) => byId(`settings-segment-bg-${name}`)
  click(mode('other'))
  expect([currentTab(), rules().backgroundMode]).toEqual(['bg', 'other'])
  mode('solid').focus()
  // Uses the keyboard, as the pressed button must still have the focus once the colours are shown.
  // That fails if the change from `bg` to `bg-solid` remounts the tab.
  await userEvent.keyboard('{Enter}')
  expect([currentTab(), document.activeElement]).toEqual(['bg-solid', mode('solid')])
  expect(page.container.querySelector('[aria-current]')).toBeNull()

  click(named('颜色 5'))
  click(named('颜色 9'))
  expect(pressed('settings-swatch-')).toEqual(['颜色 9'])
  click(named('全选背景颜色'))
  expect(rules().colorIds).toEqual(SOLID_COLOR_CHOICES)
  // With all 64 colours chosen, a click on one of them clears the list instead of leaving the
  // other 63.
  click(named('颜色 5'))
  expect(rules().colorIds).toEqual([])

  openTab('bg')
  // The navigation leads to the pictures even while the mode is still `solid`; clicking that mode
  // again leads back to the colours.
  expect([currentTab(), mode('solid').ariaPressed]).toEqual(['bg', 'true'])
  click(mode('solid'))
  expect(currentTab()).toBe('bg-solid')
  click(mode('blur'))
  expect([currentTab(), rules().backgroundMode]).toEqual(['bg', 'blur'])
})

test('shots for the effects', () => {
  edit()
  openTab('effect')
  const shot = (number: number) =>
    click([...page.container.querySelectorAll<HTMLElement>('.mix-settings-shots button')][number - 1])
  const all = named<HTMLInputElement>('全选分镜')
  shot(3)
  // Shots 1 and 2 are chosen by default, so adding the third completes the set and ticks the box.
  expect([rules().shotIds, all.checked]).toEqual([['1', '2', '3'], true])
  shot(1)
  expect([rules().shotIds, all.checked]).toEqual([['2', '3'], false])
  // Two of three shots are chosen here: the first click completes the set and the second empties
  // it.
  click(all)
  click(all)
  expect(rules().shotIds).toEqual([])
})

test('three entries are still to come, and say so', () => {
  edit()
  const coming = [...page.container.querySelectorAll<HTMLButtonElement>('nav button:disabled')]
  // The text includes the printed number, which starts again at 1 in each group; hence 1, 2 and
  // then 1.
  expect(coming.map(({ title, textContent }) => [title, textContent])).toEqual([
    ['当前版本暂未开放', '1随机重点字样式设置'],
    ['当前版本暂未开放', '2随机文字组样式设置'],
    ['当前版本暂未开放', '1关键词替换设置'],
  ])
})
