import { beforeEach, expect, test } from 'vitest'
import { ReplicateForm } from './replicate-form'

beforeEach(() => localStorage.clear())

test('what was filled in comes back after a look at other tasks, or a new start', () => {
  const form = new ReplicateForm(1)
  form.open({ prompt: '任务一' })
  expect(form.state.aside).toBeNull()
  form.clear()
  form.set({ prompt: '还没生成' })
  form.open({ prompt: '任务一' })
  form.open({ prompt: '任务二' })
  form.restore()
  expect(form.state).toMatchObject({ prompt: '还没生成', aside: null })
  form.clear()
  expect(form.state.prompt).toBe('')
  form.restore()
  expect(form.state).toMatchObject({ prompt: '还没生成', aside: null })
  form.noteSent()
  form.open({ prompt: '任务一' })
  expect(form.state.aside).toBeNull()
  form.clear()
  expect(form.state.aside).toBeNull()
})
