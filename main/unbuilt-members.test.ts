import { rmSync } from 'node:fs'
import { afterAll, expect, test } from 'vitest'
import { objects } from '../bridge/objects'
import { MemoryDesktop } from '../platform/memory'
import { handle, send } from './core/channels'
import { installDesktop } from './core/desktop'
import { registrations } from './registrations'
import { refuseUnbuiltMembers, unbuiltMembers } from './unbuilt-members'

const desktop = new MemoryDesktop()
afterAll(() => rmSync(desktop.folders.userData, { recursive: true }))

/** After building members: npx vitest run --project node main/unbuilt -u */
test('unbuilt-members.json names exactly what nothing serves', async () => {
  installDesktop(desktop)
  for (const register of Object.values(registrations)) register?.(send)
  const members = [...unbuiltMembers()].map(([name, { channel }]) => [name, channel]).sort()
  const list = JSON.stringify(Object.fromEntries(members), null, 2)
  await expect(`${list}\n`).toMatchFileSnapshot('unbuilt-members.json')
})

test('members that nothing serves say so in their own style', async () => {
  installDesktop(new MemoryDesktop({ folders: desktop.folders }))
  const text = (channel: string) => `该功能尚未开放：${channel}`
  const fresh = new MemoryDesktop({ folders: desktop.folders })
  installDesktop(fresh)
  handle(objects.cloud.stats, () => ({ usedBytes: 1, quotaBytes: 2 }))
  refuseUnbuiltMembers()
  expect(await fresh.invoke('cloud:stats')).toMatchObject({ ok: true })
  expect(await fresh.invoke('cloud:browse')).toEqual({ ok: false, error: text('cloud:browse') })
  expect(await fresh.invoke('library:list')).toEqual({ ok: false, error: text('library:list') })
  expect(await fresh.invoke('remake:run')).toEqual({ ok: false, error: { code: 401, msg: text('remake:run') } })
  await expect(fresh.invoke('remix:getTask')).rejects.toThrow(text('remix:getTask'))
})
