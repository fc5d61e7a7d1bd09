// What a deployment fixes. Empty values belong to builds that name their servers in the environment.

/** Backend of packaged builds, and of runs from the sources; `QUORIX_SERVER_URL` goes before both. */
export const PROD_SERVER_BASE_URL = ''
export const DEV_SERVER_BASE_URL = ''

/** Folder with the update files of all systems; must be encrypted (https). Packaged builds without one never look for updates. */
export const FEED_URL = ''

/** Domains of the object storage and of the media network in front of it, subdomains included. */
const STORAGE_DOMAINS: string[] = []

/** `QUORIX_STORAGE_DOMAINS` adds domains, separated by commas. */
export function storageDomains(): string[] {
  const added = (process.env.QUORIX_STORAGE_DOMAINS ?? '').split(',').map((domain) => domain.trim())
  return [...STORAGE_DOMAINS, ...added.filter(Boolean)]
}
