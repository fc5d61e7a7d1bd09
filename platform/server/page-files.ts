import { open } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
}

/** Serves one file of the built pages. */
export async function servePageFile(folder: string, address: string, response: ServerResponse): Promise<void> {
  const name = pathIn(address === '/' ? '/index.html' : address)
  const file = path.join(folder, name ?? '')
  if (!name || !file.startsWith(folder + path.sep)) return void response.writeHead(404).end()
  const handle = await open(file).catch(() => undefined)
  const stat = await handle?.stat()
  if (!handle || !stat?.isFile()) {
    await handle?.close()
    return void response.writeHead(404).end()
  }
  response.writeHead(200, {
    'content-type': TYPES[path.extname(file).toLowerCase()] ?? 'application/octet-stream',
    'content-length': stat.size,
    // Built names carry a hash of the content; only from its cache does the browser take scripts compiled already.
    'cache-control': name.startsWith(`${path.sep}assets${path.sep}`) ? 'max-age=31536000, immutable' : 'no-cache',
    // Storage hosts refuse requests that come from a loopback address.
    'referrer-policy': 'same-origin',
  })
  await pipeline(handle.createReadStream(), response).catch(() => response.destroy())
}

/** Undefined for an address that is none, such as "/%". */
function pathIn(address: string): string | undefined {
  try {
    return path.normalize(decodeURIComponent(address))
  } catch {
    return undefined
  }
}
