import type { CloudItem } from '../common/records/cloud'
import { logIn } from './road/road'
import { Application } from './testing/application'

const FILES = 5000
const ROUNDS = 5

const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

/** A folder beside the sample's films that lists so many of them. */
async function addLargeFolder({ page, backend }: Application): Promise<string> {
  const name = '大文件夹'
  const { folderId, films } = await page.evaluate(async (folderName) => {
    const projects = await window.cloud.materialProjects()
    const [project] = projects.ok ? projects.data : []
    const roots = await window.cloud.materialProjectRoots({ projectId: project?.id ?? 0 })
    if (!roots.ok) throw new Error(roots.error)
    const parentId = roots.data.videoFolderId
    const made = await window.cloud.createFolders({ items: [{ uploadType: 1, parentId, name: folderName }] })
    if (!made.ok) throw new Error(made.error)
    const listing = { mediaType: 'video', sortField: 'default', sortOrder: 'desc', page: 1, size: 20 } as const
    const listed = await window.cloud.allFiles(listing)
    if (!listed.ok) throw new Error(listed.error)
    return { folderId: made.data.items[0]?.id, films: listed.data.items }
  }, name)
  const items = Array.from({ length: FILES }, (_, number) => {
    const film = films[number % films.length] as CloudItem
    return { ...film, id: 1_000_000 + number, parentId: folderId ?? 0, name: `素材 ${number}.mp4` }
  })
  const change = (data: { folderId: number }) =>
    data.folderId === folderId ? { ...data, items, fileCount: FILES } : data
  backend.force({ path: '/api/cloud/browse', times: Number.POSITIVE_INFINITY, answer: { change } })
  return name
}

/** From the click that opens a folder to the frame that shows its cards. */
const nextDoubleClickToCards = () =>
  new Promise<number>((resolve) => {
    const wait = (clickedAt: number) => {
      const shown = [...document.querySelectorAll('.material-card .home-work-card__title')].some((title) =>
        title.textContent.startsWith('素材 '),
      )
      if (shown) resolve(performance.now() - clickedAt)
      else requestAnimationFrame(() => wait(clickedAt))
    }
    window.addEventListener('dblclick', ({ timeStamp }) => wait(timeStamp), { capture: true, once: true })
  })

export const measures = [
  {
    name: 'library-5000-ms',
    unit: 'ms',
    async run() {
      const application = await Application.start({ sample: true })
      try {
        const { page, backend } = application
        page.setDefaultTimeout(20_000)
        await logIn(application)
        await backend.sampleFilled
        const name = await addLargeFolder(application)
        await page.getByTestId('cover-center-action-pro').first().dispatchEvent('click')
        await page.getByTestId('easy-mix-go-track-edit').click()
        await page.getByTestId('mix-edit-tab-material').click()
        const panel = page.getByTestId('mix-library-panel')
        const times: number[] = []
        for (let round = 0; round < ROUNDS; round++) {
          const folder = panel.locator('.material-card.is-folder', { hasText: name })
          await folder.waitFor()
          const time = page.evaluate(nextDoubleClickToCards)
          await folder.dblclick()
          times.push(await time)
          await panel.getByTestId('mix-materials-breadcrumb').getByRole('button').first().click()
        }
        return median(times)
      } finally {
        await application.close()
      }
    },
  },
]
