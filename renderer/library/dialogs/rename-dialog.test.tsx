import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '../../testing/mount'
import { RenameDialog } from './rename-dialog'

test('a file keeps its ending, which is no name by itself', async () => {
  const renamed = vi.fn()
  const item = { name: '清晨.mp4', folder: false }
  const page = mount(<RenameDialog item={item} busy={false} onClose={() => {}} onConfirm={renamed} />)
  await expect.poll(() => document.activeElement).toBeInstanceOf(HTMLInputElement)
  await userEvent.keyboard('{Backspace} {Enter}')
  await expect.poll(() => document.querySelector('.app-toast__message')?.textContent).toBe('请输入名称')
  expect(renamed).not.toHaveBeenCalled()
  await userEvent.keyboard('日落{Enter}')
  expect(renamed).toHaveBeenCalledExactlyOnceWith('日落.mp4')
  await userEvent.fill(document.activeElement ?? expect.fail(), '长'.repeat(300))
  await userEvent.keyboard('{Enter}')
  expect(renamed).toHaveBeenLastCalledWith(`${'长'.repeat(251)}.mp4`)
  page.unmount()
})
