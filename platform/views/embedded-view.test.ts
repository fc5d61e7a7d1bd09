import { afterAll, beforeAll, expect, test } from 'vitest'
import { eventually } from '../testing/eventually'
import { openTestDesktop, type TestDesktop } from '../testing/test-desktop'
import { serveSite } from '../testing/web-server'

const PARTITION = 'persist:wechat-login'
const callbacks: string[] = []
const requested: { url: string; agent: string; cookie: string }[] = []
let open: TestDesktop
let site: Awaited<ReturnType<typeof serveSite>>

beforeAll(async () => {
  site = await serveSite(({ url = '', headers }, response) => {
    requested.push({ url, agent: headers['user-agent'] ?? '', cookie: headers.cookie ?? '' })
    // Its answer may come when the cookies have just been cleared, and must not bring them back.
    if (url === '/favicon.ico') return void response.writeHead(404).end()
    if (url === '/confirm') return void response.writeHead(302, { location: '/back?code=c1&state=s1' }).end()
    // Frame rules must not matter.
    const headersOut = {
      'content-type': 'text/html',
      'x-frame-options': 'DENY',
      'set-cookie': 'known=yes; Max-Age=900',
    }
    response.writeHead(200, headersOut)
    response.end(`<body style="margin:0;background:red" onclick="document.title='clicked'"
      onkeydown="document.title+=event.key"><title>scan</title><input autofocus>`)
  })
  open = await openTestDesktop({
    prepare: (desktop) =>
      desktop.webViews.intercept(PARTITION, (url) => {
        if (url.pathname !== '/back') return false
        callbacks.push(url.search)
        return true
      }),
  })
  await open.run(`(() => {
    window.events = []
    window.view = document.createElement('embedded-view')
    view.style.cssText = 'display:block;width:280px;height:280px'
    for (const type of ['navigated', 'ready', 'stopped', 'failed'])
      view.addEventListener(type, ({ detail }) => events.push([type, detail.url, detail.code]))
    document.body.append(view)
  })()`)
})
afterAll(async () => {
  site.close()
  await open.close()
})
const address = (path: string) => `http://127.0.0.1:${site.port}${path}`
const openView = (path: string, partition = PARTITION) =>
  open.run(`events.length = 0, view.open({ url: '${address(path)}', partition: '${partition}', userAgent: 'Own/1' })`)
const sees = (event: unknown[]) => eventually(async () => expect(await open.run('events')).toContainEqual(event))

test('a login page runs in its partition, and its callback is taken from a redirect', async () => {
  await openView('/login')
  await sees(['ready', address('/login'), null])
  expect(requested.find(({ url }) => url === '/login')?.agent).toBe('Own/1')
  expect(await open.run('view.url()')).toBe(address('/login'))
  expect(await open.run('view.run("({ title: document.title, width: innerWidth })")')).toEqual({
    title: 'scan',
    width: 280,
  })

  await open.run(`view.run("location.href = '/confirm'; 0")`)
  const callback = '/back?code=c1&state=s1'
  await sees(['navigated', address(callback), null])
  await sees(['failed', address(callback), -3])
  expect(callbacks).toEqual(['?code=c1&state=s1'])
  expect(requested.some(({ url }) => url.startsWith('/back'))).toBe(false)
})

test('revealed, it can be seen and used', async () => {
  await open.run('view.reveal()')
  const { session } = open.window
  const center = await open.run<{ x: number; y: number }>(
    '(({ left, top }) => ({ x: left + 140, y: top + 200 }))(view.getBoundingClientRect())',
  )
  const title = () => open.run('view.run("document.title")')
  await eventually(async () => {
    const { data } = await session.send<{ data: string }>('Page.captureScreenshot', {
      format: 'png',
      clip: { x: center.x, y: center.y, width: 1, height: 1, scale: 1 },
    })
    const red = await open.run(`(async () => {
      const canvas = new OffscreenCanvas(1, 1).getContext('2d')
      canvas.drawImage(await createImageBitmap(await (await fetch('data:image/png;base64,${data}')).blob()), 0, 0)
      return [...canvas.getImageData(0, 0, 1, 1).data].map((part) => part > 128)
    })()`)
    expect(red).toEqual([true, false, false, true])
  })
  for (const type of ['mousePressed', 'mouseReleased'])
    await session.send('Input.dispatchMouseEvent', { type, ...center, button: 'left', clickCount: 1 })
  await eventually(async () => expect(await title()).toBe('clicked'))
  for (const type of ['keyDown', 'keyUp']) await session.send('Input.dispatchKeyEvent', { type, key: 'x', text: 'x' })
  await eventually(async () => expect(await title()).toBe('clickedx'))
})

test('cookies stay in their partition, outlive the view and go when it is cleared', async () => {
  const cookieOf = async (path: string, partition?: string) => {
    await openView(path, partition)
    await sees(['ready', address(path), null])
    return requested.find(({ url }) => url === path)?.cookie
  }
  await cookieOf('/first')
  expect(await cookieOf('/again')).toBe('known=yes')
  expect(await cookieOf('/elsewhere', '../other')).toBe('')
  expect(await cookieOf('/back-home')).toBe('known=yes')
  await open.desktop.webViews.clear(PARTITION)
  expect(await cookieOf('/cleared')).toBe('')
  await open.run('view.remove()')
  await open.desktop.webViews.clear(PARTITION)
  await open.run('document.body.append(view)')
  expect(await cookieOf('/deleted')).toBe('')
})

test('a browser that could not be started is tried again', async () => {
  process.env.QUORIX_BROWSER = '/bin/false'
  await openView('/never', 'unlucky')
  await sees(['failed', address('/never'), -2])
  delete process.env.QUORIX_BROWSER
  await openView('/later', 'unlucky')
  await sees(['ready', address('/later'), null])
})

test('an address that cannot be reached is reported', async () => {
  site.close()
  await openView('/gone')
  await sees(['failed', address('/gone'), -2])
})
