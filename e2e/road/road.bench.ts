/*
 * Measures how many seconds the road from a shared link to films takes, and how much memory the
 * application holds after three roads with many tabs open. Both measures run inside withStudio,
 * which starts an application of their own, logs in, waits for the sample drive and closes the
 * application even when the work fails. The walks receive timed as their step, so each named part
 * prints its seconds on the way.
 */
import { Application } from '../testing/application'
import { memoryOf } from '../testing/memory'
import { openVariants } from './films'
import { logIn, type Step, shown } from './road'
import { goHome, openScript } from './sources'
import { filmsFromLink, filmsFromMaterials, filmsFromVideo } from './walks'

const SAMPLE = '换季护肤精华分享'
/**
 * The fewest pages that must be open for the memory figure to count; openTabs throws below it.
 */
const TABS = 10

const timed: Step = async (name, work) => {
  const before = performance.now()
  try {
    return await work()
  } finally {
    // Of a measure that failed, the last line tells where.
    console.log(`  ${name} ${((performance.now() - before) / 1000).toFixed(2)} s`)
  }
}

async function withStudio<Value>(work: (application: Application) => Promise<Value>): Promise<Value> {
  const application = await timed('start', async () => {
    const started = await Application.start({ sample: true, pace: 0.1 })
    await started.page.getByTestId('login-method-phone').waitFor()
    return started
  })
  try {
    await application.page.setViewportSize({ width: 1600, height: 1078 })
    await timed('log-in', () => logIn(application))
    await timed('sample-drive', () => application.backend.sampleFilled)
    return await work(application)
  } finally {
    await application.close()
  }
}

/** The first page and those that the roads left open count as well. */
async function openTabs({ page }: Application): Promise<void> {
  // Counts hidden pages too, whereas shown finds only the one in front.
  const tabs = page.locator('.page-keepalive')
  await goHome(page)
  await openScript(page, SAMPLE)
  await shown(page).getByTestId('easy-mix-go-track-edit').click()
  await shown(page).locator('.timeline-clip--subtitle').first().waitFor()
  await openVariants(page)
  await goHome(page)
  const card = page.locator('.work-card', { hasText: SAMPLE }).first()
  await card.hover()
  await card.getByRole('button', { name: '去一键混剪' }).click()
  const count = await tabs.count()
  if (count < TABS) throw new Error(`Only ${count} tabs are open`)
}

export const measures = [
  {
    name: 'road-s',
    unit: 's',
    run: () => {
      // The clock starts before the application does, so start, log-in and sample drive are part
      // of the figure. It is read before withStudio closes the application, so closing is not.
      const started = performance.now()
      return withStudio(async (application) => {
        await filmsFromLink(application, 'road', timed)
        return (performance.now() - started) / 1000
      })
    },
  },
  {
    name: 'app-memory-mb',
    unit: 'MB',
    run: () =>
      withStudio(async (application) => {
        await filmsFromLink(application, '第一条路', timed)
        await filmsFromVideo(application, timed)
        await filmsFromMaterials(application, '第三条路', timed)
        await timed('tabs', () => openTabs(application))
        // Hidden pages let their films go after a minute.
        await application.page.waitForTimeout(65_000)
        // Has to be read inside the work, since the process ends as soon as withStudio gets the
        // result.
        return memoryOf(application.processId)
      }),
  },
]
