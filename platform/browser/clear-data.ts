import type { Session } from './connection'

/** Cookies, storage and cache of the whole profile that the page belongs to. */
export async function clearBrowsingData(page: Session): Promise<void> {
  await page.send('Storage.clearDataForOrigin', { origin: '*', storageTypes: 'all' })
  await page.send('Network.clearBrowserCache')
}
