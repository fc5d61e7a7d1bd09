import { rmSync } from 'node:fs'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { pageSide } from '../../bridge/install'
import { objects } from '../../bridge/objects'
import { MemoryDesktop } from '../../platform/memory'
import { handle } from './channels'
import { installDesktop } from './desktop'

let desktop: MemoryDesktop
beforeEach(() => {
  desktop = new MemoryDesktop()
  installDesktop(desktop)
})
afterEach(() => rmSync(desktop.folders.userData, { recursive: true, maxRetries: 10 }))

const page = (member: Parameters<typeof pageSide>[0]) =>
  pageSide(member, {
    system: 'linux',
    invoke: (channel, ...args) => desktop.invoke(channel, ...args),
    send: (channel, ...args) => desktop.message(channel, ...args),
    on: () => () => undefined,
    pathForFile: () => '',
    // biome-ignore lint/suspicious/noExplicitAny: a test calls members of every type
  }) as any

test('each result style reaches the page as its callers expect it', async () => {
  let failure: string | undefined
  const answer = <T>(data: T): T => {
    if (failure) throw new Error(failure)
    return data
  }
  handle(objects.cloud.stats, () => answer({ usedBytes: 1, quotaBytes: 2 }))
  const remade = { taskId: 7, taskStatus: 1, videoCloudFileId: 1, audioCloudFileId: 0, local: true, reused: false }
  handle(objects.remake.run, () => answer(remade))
  handle(objects.remix.renameTask, () => answer({ ok: true as const }))
  const calls = [page(objects.cloud.stats), page(objects.remake.run), page(objects.remix.renameTask)]

  expect(await Promise.all(calls.map((call) => call({})))).toEqual([
    { ok: true, data: { usedBytes: 1, quotaBytes: 2 } },
    remade,
    { ok: true },
  ])
  failure = '已有任务进行中'
  expect(await calls[0]()).toEqual({ ok: false, error: failure })
  await expect(calls[1]({})).rejects.toThrow(/^已有任务进行中$/)
  await expect(calls[2]({})).rejects.toThrow("Error invoking remote method 'remix:renameTask': Error: 已有任务进行中")
  failure = 'HTTP 502 Bad Gateway'
  expect(await calls[0]()).toEqual({ ok: false, error: '网络波动，请稍后再试' })
  await expect(calls[1]({})).rejects.toThrow(/^网络波动，请稍后再试$/)
  failure = 'ffprobe 退出码 1：/home/w/a.mp4: Invalid data'
  const known = '无法处理该文件，它可能已损坏或格式不受支持'
  expect(await calls[0]()).toEqual({ ok: false, error: known })
  for (const call of calls.slice(1)) await expect(call({})).rejects.toThrow(known)
})

test('members that build their argument', async () => {
  const seen: unknown[] = []
  handle(objects.remix.ttsBatchQuery, (_page, query) => void seen.push(query))
  handle(objects.timeline.pickExportDirectory, (_page, request) => {
    seen.push(request)
    return { ok: true, directory: '/films' }
  })
  const query = page(objects.remix.ttsBatchQuery)
  await query()
  await query(['a'])
  await page(objects.timeline.defaultExportDirectory)()
  await page(objects.timeline.pickExportDirectory)({ defaultPath: '/x' })
  expect(seen).toEqual([
    { clientUuids: [] },
    { clientUuids: ['a'] },
    { pick: false },
    { pick: true, defaultPath: '/x' },
  ])
})
