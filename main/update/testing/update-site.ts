// A feed with its packages on this machine, whose line can be as bad as any.
import { createHash } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import { serveSite } from '../../../platform/testing/web-server'

type Answer = Buffer | string | ((response: ServerResponse) => void)

export const digestOf = (bytes: Buffer): string => createHash('sha512').update(bytes).digest('base64')

export async function openUpdateSite() {
  const files = new Map<string, Answer>()
  const asked: string[] = []
  // The query is cut off before the lookup, so the changing `?t=` of a feed request still finds
  // `latest.yml`, and `asked` lists bare paths.
  const { port, close } = await serveSite(({ url = '' }, response) => {
    const [place = ''] = url.slice(1).split('?')
    asked.push(place)
    const answer = files.get(place)
    // A function writes the response itself, so it can stall or break off. An unlisted path gets
    // 404.
    if (typeof answer === 'function') answer(response)
    else response.writeHead(answer === undefined ? 404 : 200).end(answer)
  })
  return { url: `http://127.0.0.1:${port}`, files, asked, close }
}

export type UpdateSite = Awaited<ReturnType<typeof openUpdateSite>>
