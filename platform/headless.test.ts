import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { visit } from './headless'
import { eventually } from './testing/eventually'
import { fakeProgram } from './testing/fake-program'
import { serveSite } from './testing/web-server'

const usualTemporary = process.env.TMPDIR
let temporary: string
beforeEach(() => {
  temporary = mkdtempSync(path.join(tmpdir(), 'quorix-headless-'))
  process.env.TMPDIR = temporary
})
afterEach(() => {
  if (usualTemporary === undefined) delete process.env.TMPDIR
  else process.env.TMPDIR = usualTemporary
  rmSync(temporary, { recursive: true })
})

test('a visit sees the JSON that a page loads, with its cookies, and leaves nothing behind', async () => {
  const seen: unknown[] = []
  const site = await serveSite(({ url, headers }, response) => {
    seen.push([url, headers.cookie, headers['user-agent']])
    if (url === '/share') return void response.writeHead(302, { location: '/video/7' }).end()
    const json = url === '/detail'
    const cookies = ['session=1', 'lasting=2; Max-Age=900; HttpOnly']
    response.writeHead(200, { 'content-type': json ? 'application/json' : 'text/html', 'set-cookie': cookies })
    response.end(json ? '{"title":"片"}' : '<script>fetch("/detail")</script>')
  })
  const address = `http://127.0.0.1:${site.port}`
  const onJson = vi.fn()
  const cookies = [{ name: 'given', value: 'x', domain: '127.0.0.1', path: '/' }]
  const found = await visit({ cookies, userAgent: 'Own/1', onJson }, async (page) => {
    await page.open(`${address}/share`)
    await eventually(() => expect(onJson).toHaveBeenCalledWith(`${address}/detail`, { title: '片' }))
    await expect(page.open('file:///etc/passwd')).rejects.toThrow('Only web pages')
    return { url: await page.url(), sum: await page.evaluate('Promise.resolve(1 + 1)'), cookies: await page.cookies() }
  })
  site.close()
  expect(found).toMatchObject({ url: `${address}/video/7`, sum: 2 })
  expect(found.cookies).toContainEqual(
    expect.objectContaining({ name: 'lasting', httpOnly: true, expires: expect.any(Number) }),
  )
  expect(found.cookies.find(({ name }) => name === 'session')).not.toHaveProperty('expires')
  expect(seen[0]).toEqual(['/share', 'given=x', 'Own/1'])
  expect(readdirSync(temporary)).toEqual([])
})

test('a browser that a policy keeps from answering is not waited for', async () => {
  const browser = fakeProgram(
    'chromium',
    'echo "DevTools remote debugging is disallowed by the system admin." >&2; exec sleep 60',
  )
  vi.stubEnv('QUORIX_BROWSER', browser.file)
  await expect(visit({}, async () => undefined)).rejects.toThrow('disallowed by the system admin')
  vi.unstubAllEnvs()
  browser.remove()
})

test('a visit ends when its time is up', async () => {
  const forever = visit({ signal: AbortSignal.timeout(1500) }, () => new Promise(() => undefined))
  await expect(forever).rejects.toThrow('timeout')
  expect(readdirSync(temporary)).toEqual([])
})
