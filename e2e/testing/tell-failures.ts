// When a failure is read, the window in which it happened is long gone.
import { beforeEach } from 'vitest'
import { Application } from './application'

beforeEach(({ onTestFailed }) =>
  onTestFailed(async () => {
    for (const application of Application.all) {
      const seen = await application.describe().catch((failure) => `nothing, as it does not answer: ${failure}`)
      console.error(`The window showed: ${seen}`)
    }
  }),
)
