import { expect, test, vi } from 'vitest'
import { page as screen, userEvent } from 'vitest/browser'
import { mount } from '../testing/mount'
import { FetchedPage, PageSource } from './fetched-page'
import { PageBoundary } from './page-boundary'

let broken = true
function Editor() {
  if (broken) throw new Error('no clip')
  return <p>时间线</p>
}

test('a page that breaks, or that does not come, leaves the others and can be tried again', async () => {
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const fetchPage = vi.fn(async () => Editor)
  fetchPage.mockRejectedValueOnce(new Error('offline'))
  const page = mount(
    <>
      <PageBoundary>
        <FetchedPage source={new PageSource(fetchPage)} props={{}} />
      </PageBoundary>
      <p>首页</p>
    </>,
  )
  await userEvent.click(screen.getByText('重试'))
  await expect.poll(() => report.mock.calls.length).toBe(1)
  await expect.element(screen.getByText('首页')).toBeVisible()
  broken = false
  await userEvent.click(screen.getByText('重试'))
  await expect.element(screen.getByText('时间线')).toBeVisible()
  expect(fetchPage).toHaveBeenCalledTimes(2)
  page.unmount()
  vi.restoreAllMocks()
})
