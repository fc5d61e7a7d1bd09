import { registerAssistant } from './assistant-ipc'
import { registerRewrites } from './rewrites-ipc'
import { registerSpeech } from './speech-ipc'
import { registerTasks } from './tasks-ipc'
import { registerWorks } from './works-ipc'

/** The requests of the `remix` object, the export of original clips aside. */
export function registerRemixIpc(): void {
  registerTasks()
  registerWorks()
  registerRewrites()
  registerAssistant()
  registerSpeech()
}
