import { expect, test } from 'vitest'
import { type FoundUpdate, NO_UPDATE, reduceUpdate, type UpdateEvent, type UpdateState } from './update-state'
import { canInstall, installHint, installLabel, progressPercent, showsProgress } from './update-texts'

const found = (change: Partial<FoundUpdate> = {}): UpdateEvent => ({
  type: 'found',
  found: { version: '2.0.0', content: [], mode: 'nsis', ...change },
})
const after = (...events: UpdateEvent[]): UpdateState => events.reduce(reduceUpdate, NO_UPDATE)

test('what the user put off stays away; a newer version comes fresh', () => {
  const postponed = [found({ ready: false }), { type: 'failed', error: '磁盘已满' }, { type: 'postponed' }] as const
  const late: UpdateEvent[] = [
    found({ ready: true }),
    { type: 'progressed', progress: { percent: 50, transferred: 1, total: 2 } },
    { type: 'failed', error: '更新失败' },
  ]
  expect(after(...postponed, ...late).open).toBe(false)
  expect(after(...postponed, found({ version: ' 2.0.1 ' }))).toMatchObject({
    open: true,
    error: null,
    update: { version: '2.0.1', ready: true },
  })
})

test('a package that downloads by itself can be installed once it is there', () => {
  const downloading = after(found({ ready: false, content: ['修复'] }), {
    type: 'progressed',
    progress: { percent: 45.6, transferred: 0, total: 0 },
  })
  const views = [downloading, reduceUpdate(downloading, found({ ready: true }))].map((state) => {
    const update = state.update ?? expect.fail('no update')
    return {
      label: installLabel(update, state),
      hint: installHint(update, state),
      installable: canInstall(update, state),
      progress: showsProgress(update, state) && (progressPercent(state) ?? 'unknown'),
      notes: update.content,
    }
  })
  expect(views).toEqual([
    {
      label: 'appUpdate.backgroundDownloading',
      hint: 'appUpdate.backgroundDownloadHint',
      installable: false,
      progress: 'unknown',
      notes: ['修复'],
    },
    { label: 'appUpdate.updateNow', hint: 'appUpdate.readyHint', installable: true, progress: false, notes: ['修复'] },
  ])
})

test('a failed replacement offers the disk image, also when the failure is told twice', () => {
  const failed = after(
    found({ mode: 'zip' }),
    { type: 'install-began' },
    { type: 'failed', error: '替换失败', retryable: false, fallbackAvailable: true },
    { type: 'failed', error: '替换失败', retryable: false },
  )
  expect(failed).toMatchObject({ busy: false, error: '替换失败', retryAllowed: false, fallbackOffered: true })
  expect(reduceUpdate(failed, { type: 'install-began' })).toMatchObject({ error: null, fallbackOffered: false })
})
