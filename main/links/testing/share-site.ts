// A site on this machine that behaves like the platforms behind share links.
import { readFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { serveSite } from '../../../platform/testing/web-server'
import { sharePlatforms } from '../platforms'

export interface ShareSite {
  /** Counts as Douyin. */
  douyin: string
  /** The same site under a name that stands for no known platform. */
  other: string
  /** "METHOD path" of everything asked, with the header that matters there. */
  asked: string[]
  /** How many cookies the front page sets. */
  homeCookies: number
  close(): void
}

const detail = (id: string, origin: string) => ({
  aweme_id: id,
  desc: `好物/分享 ${id}`,
  author: { nickname: '王明' },
  video: { duration: 2000, play_addr: { url_list: [`${origin}/media/gone.mp4`, `${origin}/media/${id}.mp4`] } },
})

export async function openShareSite(videoFile: string): Promise<ShareSite> {
  const video = readFileSync(videoFile)
  const originOf = ({ headers }: IncomingMessage) => `http://${headers.host}`
  const site = { asked: [] as string[], homeCookies: 16 }

  const answer = (request: IncomingMessage, response: ServerResponse) => {
    const { pathname } = new URL(request.url ?? '/', originOf(request))
    const { cookie = '', referer = '' } = request.headers
    const id = pathname.split('/').at(-1)?.replace('.mp4', '') ?? ''
    const html = (body: string) => response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(body)
    const json = (body: object) =>
      response.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(body))
    site.asked.push(`${pathname} ${pathname.startsWith('/media') ? referer : cookie}`)

    if (pathname === '/') {
      const cookies = Array.from({ length: site.homeCookies }, (_, index) => `visitor${index}=v${index}; Path=/`)
      response.setHeader('set-cookie', cookies)
      return html('<script>fetch("/feed")</script>')
    }
    if (pathname === '/feed') return json({ aweme_list: [detail('7001', originOf(request))] })
    if (pathname.startsWith('/s/')) return response.writeHead(302, { location: `/video/${id}?from=share` }).end()
    if (pathname.startsWith('/video/'))
      return html(`<script>fetch("/feed").then(() => fetch("/detail/${id}"))</script><video></video>`)
    // Strangers get an answer without the video.
    if (pathname.startsWith('/detail/'))
      return json(cookie.includes('visitor') ? { data: { aweme_detail: detail(id, originOf(request)) } } : {})
    if (pathname.startsWith('/short-video/')) return html(`<script>fetch("/graphql/${id}")</script>`)
    if (pathname.startsWith('/graphql/')) {
      const photo = { id, caption: '快手片', duration: 3000, photoUrl: `${originOf(request)}/media/${id}.mp4` }
      return json({ data: { visionVideoDetail: { author: { name: '李雷' }, photo } } })
    }
    if (pathname.startsWith('/player/')) return html(`<title>只有播放器</title><video src="/media/${id}.mp4"></video>`)
    if (pathname.startsWith('/media/')) {
      if (id === 'gone') return response.writeHead(403).end()
      return response.writeHead(200, { 'content-type': 'video/mp4', 'content-length': video.length }).end(video)
    }
    // "/never" is left without an answer.
  }
  const { port, close } = await serveSite((request, response) => void answer(request, response))
  const [douyin, other] = [`http://127.0.0.1:${port}`, `http://localhost:${port}`]
  const known = { ...sharePlatforms.douyin }
  Object.assign(sharePlatforms.douyin, { hosts: ['127.0.0.1'], home: `${douyin}/` })
  return Object.assign(site, {
    douyin,
    other,
    close() {
      Object.assign(sharePlatforms.douyin, known)
      close()
    },
  })
}
