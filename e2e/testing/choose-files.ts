import type { Page } from 'playwright-core'

/** Answers the system's dialog that `ask` opens. Files keep their paths, which Playwright's own way would lose. */
export async function chooseFiles(page: Page, files: string[], ask: () => Promise<unknown>): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('Page.enable')
  await session.send('Page.setInterceptFileChooserDialog', { enabled: true })
  const opened = new Promise<{ backendNodeId?: number }>((resolve) => session.once('Page.fileChooserOpened', resolve))
  await ask()
  const { backendNodeId } = await opened
  await session.send('DOM.setFileInputFiles', { files, backendNodeId })
  await session.detach()
}
