// Cookie files in the Netscape format, which browsers' export tools and download programs share.
import { randomUUID } from 'node:crypto'
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { onceFree } from '../../common/once-free.mjs'
import type { Cookie } from '../../platform/headless'

const HEADER = '# Netscape HTTP Cookie File'
const HTTP_ONLY = '#HttpOnly_'
/** A browser refuses a whole jar for one cookie that breaks these rules. */
const isAcceptable = (name: string, value: string) => !value.includes(';') && name.length + value.length <= 4096
const flag = (value: boolean | undefined) => (value ? 'TRUE' : 'FALSE')

export function formatCookieJar(cookies: Cookie[]): string {
  const lines = cookies.map(({ domain, path: place, secure, expires = 0, name, value, httpOnly }) =>
    [
      (httpOnly ? HTTP_ONLY : '') + domain,
      flag(domain.startsWith('.')),
      place,
      flag(secure),
      Math.floor(expires),
      name,
      value,
    ].join('\t'),
  )
  return `${[HEADER, '', ...lines].join('\n')}\n`
}

export function parseCookieJar(text: string): Cookie[] {
  return text.split(/\r?\n/).flatMap((line) => {
    const httpOnly = line.startsWith(HTTP_ONLY)
    if (line.startsWith('#') && !httpOnly) return []
    const [domain, , place, secure, expires, name, value] = line.slice(httpOnly ? HTTP_ONLY.length : 0).split('\t')
    if (!domain || !name || value === undefined || !isAcceptable(name, value)) return []
    const lasting = Number(expires) > 0 && { expires: Number(expires) }
    return [{ name, value, domain, path: place || '/', secure: secure === 'TRUE', httpOnly, ...lasting }]
  })
}

export const readCookieJar = async (file: string): Promise<Cookie[]> => parseCookieJar(await readFile(file, 'utf8'))

/** A reader never meets half a jar. */
export async function writeCookieJar(file: string, cookies: Cookie[]): Promise<void> {
  await mkdir(path.dirname(file), { recursive: true })
  const draft = `${file}.${randomUUID()}.part`
  try {
    await writeFile(draft, formatCookieJar(cookies), { mode: 0o600 })
    await onceFree(() => rename(draft, file))
  } catch (failure) {
    await rm(draft, { force: true })
    throw failure
  }
}
