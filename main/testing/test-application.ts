// What the tests of the cloud and task services begin with.
import { existsSync, mkdtempSync, readdirSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll } from 'vitest'
import { startBackend } from '../../backend/server'
import type { MaterialProject } from '../../common/records/cloud'
import { projectRoots } from '../cloud/drive/drive'
import { DRIVE_API } from '../cloud/paths'
import { requestJson } from '../core/backend-client'
import { WORK_AREAS } from '../media/work-folders'
import { openSession } from './test-session'

/** For what ends by itself: long enough for a machine that is busy with other things. */
export const PATIENCE = { timeout: Number(process.env.TEST_PATIENCE_MS ?? 120_000), interval: 50 }

/** An application that is logged in at a backend of its own. Both end with the tests of the file. */
export async function openTestApplication() {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-cloud-'))
  const backend = await startBackend({ folder: path.join(folder, 'backend'), pace: 0.02 })
  const desktop = await openSession(backend)
  afterAll(async () => {
    await backend.stop()
    // What a test has begun may still write there.
    for (const place of [folder, desktop.folders.userData])
      await rm(place, { recursive: true, force: true, maxRetries: 10 })
  })
  const [project] = await requestJson<MaterialProject[]>(DRIVE_API.projects)
  return {
    /** For files of the test's own. */
    folder,
    backend,
    desktop,
    /** Of the one project that a new drive has. */
    roots: await projectRoots(project?.id ?? 0),
    /** What jobs have left in their work folders. */
    leftovers: () =>
      WORK_AREAS.flatMap((area) => {
        const place = path.join(desktop.folders.userData, area)
        return existsSync(place) ? readdirSync(place) : []
      }),
  }
}
