import type { CloudItem, FolderListing } from '../common/records/cloud'
import { logIn } from './road/road'
import { Application } from './testing/application'

const FILES = 5000
const ROUNDS = 5

const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

/** Folders beside the sample's films that list so many of them. */
async function addLargeFolders({ page, backend }: Application, names: string[]): Promise<void> {
  const { folderIds, films } = await page.evaluate(async (folderNames) => {
    const projects = await window.cloud.materialProjects()
    const [project] = projects.ok ? projects.data : []
    const roots = await window.cloud.materialProjectRoots({ projectId: project?.id ?? 0 })
    if (!roots.ok) throw new Error(roots.error)
    const parentId = roots.data.videoFolderId
    const made = await window.cloud.createFolders({
      items: folderNames.map((name) => ({ uploadType: 1, parentId, name })),
    })
    if (!made.ok) throw new Error(made.error)
    const listing = { mediaType: 'video', sortField: 'default', sortOrder: 'desc', page: 1, size: 20 } as const
    const listed = await window.cloud.allFiles(listing)
    if (!listed.ok) throw new Error(listed.error)
    return { folderIds: made.data.items.map(({ id }) => id), films: listed.data.items }
  }, names)
  const items = Array.from({ length: FILES }, (_, number) => {
    const film = films[number % films.length] as CloudItem
    return { ...film, id: 1_000_000 + number, name: `素材 ${number}.mp4` }
  })
  const previewCovers = films.slice(0, 5).map(({ coverUrl }) => coverUrl ?? '')
  const filled = (item: CloudItem) =>
    folderIds.includes(item.id) ? { ...item, childFileCount: FILES, previewCovers } : item
  const change = (data: FolderListing, query: URLSearchParams) =>
    folderIds.includes(data.folderId)
      ? { ...data, items: items.slice(0, Number(query.get('size')) || FILES), fileCount: FILES }
      : { ...data, items: data.items.map(filled) }
  backend.force({ path: '/api/cloud/browse', times: Number.POSITIVE_INFINITY, answer: { change } })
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
        await logIn(application)
        await backend.sampleFilled
        // Each is opened once: what was seen before is shown at once.
        const names = Array.from({ length: ROUNDS }, (_, round) => `大文件夹 ${round + 1}`)
        await addLargeFolders(application, names)
        await page.getByTestId('cover-center-action-pro').first().dispatchEvent('click')
        await page.getByTestId('easy-mix-go-track-edit').click()
        await page.getByTestId('mix-edit-tab-material').click()
        const panel = page.getByTestId('mix-library-panel')
        const times: number[] = []
        for (const name of names) {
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
