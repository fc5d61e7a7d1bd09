// What all tests of the whole application have in common.
import { beforeEach } from 'vitest'
import { Application } from './application'

// A click goes where a thing stands, and misses it when it slides away in that moment.
Application.hasMotion = false
Application.isHeardFromStart = true

beforeEach(({ onTestFailed }) =>
  // When a failure is read, the window in which it happened is long gone.
  onTestFailed(async () => {
    for (const application of Application.all) {
      const seen = await application.describe().catch((failure) => `nothing, as it does not answer: ${failure}`)
      console.error(`The window showed: ${seen}`)
    }
  }),
)
