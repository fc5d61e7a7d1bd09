import type { Page } from 'playwright-core'
import { logIn } from './road/road'
import { Application } from './testing/application'

const WORKS = 60

async function addWorks({ page }: Application): Promise<void> {
  await page.evaluate(async (count) => {
    const projects = await window.cloud.materialProjects()
    const [project] = projects.ok ? projects.data : []
    if (!project) throw new Error('There is no material project')
    for (let number = 1; number <= count; number++)
      await window.remix.createBlankTask({ catalogId: project.id, title: `换季修护精华 ${number}` })
  }, WORKS)
}

/** When the first works were on the screen, by the clock of the page. */
async function worksAt(page: Page): Promise<number> {
  const found = await page.waitForFunction(() => document.querySelector('.works-strip .work-card') && Date.now())
  return Number(await found.jsonValue())
}

export const measures = [
  {
    name: 'home-ms',
    unit: 'ms',
    async run() {
      const application = await Application.start({ sample: true })
      try {
        const { page, backend } = application
        await logIn(application)
        await backend.sampleFilled
        await addWorks(application)
        await page.evaluate(() => window.auth.logout())
        await application.restart()

        let answeredAt = Number.NaN
        const change = (data: unknown) => {
          answeredAt = Date.now()
          return data
        }
        backend.force({ path: '/api/auth/login', answer: { change } })
        const [shownAt] = await Promise.all([worksAt(application.page), logIn(application)])
        return shownAt - answeredAt
      } finally {
        await application.close()
      }
    },
  },
]
