/*
 * Mounts the page in a real browser with a fake bridge and works it through keys and clicks, as a
 * user would. The tests share one mocked send, one bridge and one mounted page. The bridge is
 * installed before each test, and each test then mounts its own page, which is taken down
 * afterwards. Most steps find elements by their design ids and wait for the page to settle before
 * anything is checked.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { AiChatReply, AiChatRequest } from '../../../common/records/remix'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount, settled } from '../../testing/mount'
import { WorkbenchProvider } from '../../workbench/workbench-provider'
import { AiEditorPage } from './ai-editor-page'

const send = vi.fn<(request: AiChatRequest) => Promise<AiChatReply>>()
const nothing = () => {}
let bridge: FakeBridge
let page: Mounted

/**
 * With isShown false the provider stays mounted and just the page goes away, so a test can leave
 * the page and come back to the same workbench.
 */
const editor = (rows: string[], isShown = true) => (
  <WorkbenchProvider
    initialRows={rows}
    onNavigateToAiEditor={nothing}
    onNavigateToMixEdit={nothing}
    onNavigateToEasyMix={nothing}
    onNavigateToProMix={nothing}
  >
    <div style={{ height: 950 }}>{isShown && <AiEditorPage onGoHome={nothing} onNavigate={nothing} />}</div>
  </WorkbenchProvider>
)
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
/**
 * An empty text is part of every text, so without one the first match is taken. A missing element
 * ends the test here with its selector, so callers never get undefined.
 */
const element = (selector: string, text = '') =>
  all(selector).find(({ textContent }) => textContent.includes(text)) ?? expect.fail(`no ${selector} ${text}`)
const node = (id: string) => element(`[data-tresk-id="${id}"]`)
const lines = () => all('[data-tresk-name="话术条目"]').map(({ textContent }) => textContent)
const field = () => element('.chip-text__field')
const press = async (target: HTMLElement) => {
  target.click()
  await settled()
}
/**
 * The caret goes behind the text that is already there, so the typed text is added to it. Braces
 * in the text are key names for userEvent, such as {Enter}.
 */
const type = async (target: HTMLElement, text: string) => {
  target.focus()
  document.getSelection()?.selectAllChildren(target)
  document.getSelection()?.collapseToEnd()
  await userEvent.keyboard(text)
  await settled()
}
const shot = (shotName: string, ...written: string[]) => ({
  shotName,
  lines: written,
  sceneDesc: '近景',
  shotIndex: Number(/\d+/.exec(shotName)?.[0] ?? 0),
})

beforeEach(() => {
  bridge = installFakeBridge({ aiChat: { send } })
})
// The mocked send lives as long as the module, so its calls and prepared answers have to be
// cleared, or the next test would count and receive them.
afterEach(() => {
  page.unmount()
  bridge.remove()
  vi.useRealTimers()
  vi.resetAllMocks()
})

test('every row of the script can be written in, also rows that it does not have yet', async () => {
  // A row without a number is shown with "1. " before it, "2. 二" keeps its own number, and an
  // empty row stays empty.
  page = mount(editor(['一', '2. 二', '三', '']))
  expect(lines()).toEqual(['1. 一', '2. 二', '1. 三', ''])
  const [last, before] = [node('row-clone-3'), node('5:161')].map((row) => row.getBoundingClientRect())
  expect(last?.top).toBeGreaterThanOrEqual(before?.bottom ?? Number.NaN)
  // The "3." of a price is not a row number: the line becomes "1. 3.5折".
  await type(node('row-3-text'), '3.5折')
  await type(node('row-3-label'), '价格')
  expect(lines()[3]).toBe('1. 3.5折')
  await press(node('5:173'))
  expect(element('.ai-editor__pane').textContent).toBe('当前分栏：分镜表格 · 分镜 5 行')
  await press(node('8:11'))
  expect(element('.ai-editor__pane').textContent).toContain('口播脚本')

  // A script of one row still shows three lines, and the extra fourth row is gone. The second line
  // is typed last and still has the focus, so it shows the bare text, while the third already has
  // its number.
  page.unmount()
  page = mount(editor(['一']))
  expect([lines().length, document.querySelector('[data-tresk-id="row-clone-3"]')]).toEqual([3, null])
  await type(node('8:75'), '三')
  await type(node('8:70'), '二')
  expect(lines().slice(0, 3)).toEqual(['1. 一', '二', '1. 三'])
})

test('the request names the ticked shots, also after undo; the answer goes into the table', async () => {
  page = mount(editor(['一', '二', '']))
  await type(field(), '先写的')
  // The template takes the place of the text written before it.
  await press(node('5:188'))
  expect(field().textContent).toMatch(/^帮我写仿写\[输入数量\]条.*引用文案是#全部分镜▼$/)
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
  await press(element('.ai-shots .opt', '分镜2'))
  expect(field().textContent).toContain('#分镜1、分镜3▼')
  field().focus()
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(field().textContent).toContain('#全部分镜▼')
  // Four boxes are the three shots and the one that ticks them all, so undo has brought back the
  // ticks along with the text.
  expect(all('.ai-shots input:checked')).toHaveLength(4)
  await press(element('.ai-shots .opt', '分镜1'))
  await type(node('8:38'), '{Control>}a{/Control}结尾')
  expect(field().textContent).toContain('#分镜2、结尾▼')

  // The answer has no 分镜1 and carries markup, which must arrive as plain text both in the
  // conversation and in the script.
  send.mockResolvedValue({ content: '', shots: [shot('分镜2', '1. <b>新</b>'), shot('结尾', '1. 末')], n: 1 })
  await press(element('.ai-composer__send'))
  expect(send.mock.lastCall?.[0]).toMatchObject({
    shots: [{ name: '分镜2', talk: '二' }, { name: '结尾' }],
    history: [],
  })
  expect([field().textContent, element('.reply-table').textContent]).toEqual(['', expect.stringContaining('<b>新</b>')])
  expect(node('5:62').checkVisibility()).toBe(false)
  await press(element('.ai-chat__actions button', '导入脚本'))
  await press(element('.ui-modal__footer button', '保留两者'))
  expect(lines()).toEqual(['1. 一', expect.stringMatching(/^1\. 二.*<b>新<\/b>$/), '1. 末'])
  expect(element('.app-toast__message').textContent).toContain('分镜1 缺失')
})

test('a failed answer leaves the message to be sent again; another page loses neither it nor the notes', async () => {
  page = mount(editor(['一', '二', '三']))
  // The message comes wrapped as a failed remote call has it; the conversation shows just the last
  // part.
  send.mockRejectedValueOnce(new Error("Error invoking remote method 'ai:chat': Error: 内容不合规"))
  await type(field(), '短一点{Enter}')
  expect(element('.ai-chat__answer').textContent).toBe('仿写失败：内容不合规')
  await type(node('5:220'), '近景')
  // Keeps the resolver of the promise, so that the test decides when the answer comes: here after
  // the page is gone.
  let answer = (_: AiChatReply) => {}
  send.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  await press(element('.ai-composer__send'))
  expect(element('.ai-chat__list').textContent).toContain('正在思考…')
  page.draw(editor([], false))
  answer({ content: '好的', shots: [], n: 0 })
  await settled()
  page.draw(editor([]))
  // The failed try stays in the list, and the same text could be sent again because a failure does
  // not empty the field.
  expect(all('.ai-chat__list p').map(({ textContent }) => textContent)).toEqual([
    ...['短一点', '仿写失败：内容不合规', '短一点', '好的'],
  ])
  expect([node('5:220').textContent, field().textContent]).toEqual(['近景', ''])
  expect(document.querySelector('.ai-chat__actions')).toBeNull()
})

test('without a ticked shot nothing is sent', async () => {
  page = mount(editor(['一']))
  await type(field(), '短一点{Alt>}{ArrowDown}{/Alt}')
  // All shots start out ticked, so one click on this box unticks them.
  await press(element('.ai-shots .opt', '全选'))
  await press(element('.ai-composer__send'))
  expect([send.mock.calls.length, field().textContent]).toEqual([0, '短一点'])
  expect(element('.app-toast__message').textContent).toContain('请先在分镜表格填写话术')
})
