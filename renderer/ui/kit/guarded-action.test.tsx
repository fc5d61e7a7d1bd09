import { afterEach, expect, test } from 'vitest'
import { type Mounted, mount, settled } from '../../testing/mount'
import { useGuardedAction } from './guarded-action'

let page: Mounted
afterEach(() => page.unmount())

const runs: string[] = []
const finish: Record<string, (failure?: Error) => void> = {}

function Save({ name }: { name: string }) {
  const { runGuarded } = useGuardedAction()
  const save = () =>
    runGuarded(() => {
      runs.push(name)
      return new Promise<void>((resolve, reject) => {
        finish[name] = (failure) => (failure ? reject(failure) : resolve())
      })
    }).catch(() => {})
  return (
    <button type="button" onClick={save}>
      {name}
    </button>
  )
}

test('a second click while the action runs is refused with a word; other controls go on', async () => {
  page = mount(
    <>
      <Save name="a" />
      <Save name="b" />
    </>,
  )
  const [a, b] = page.container.querySelectorAll('button')
  a?.click()
  b?.click()
  await settled()
  expect(document.querySelector('.app-toast')).toBeNull()
  a?.click()
  await settled()
  expect(runs).toEqual(['a', 'b'])
  expect(document.querySelector('.app-toast__message')?.textContent).toBe('请勿重复点击')
  finish.a?.(new Error('保存失败'))
  await settled()
  a?.click()
  expect(runs).toEqual(['a', 'b', 'a'])
})
