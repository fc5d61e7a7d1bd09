import { existsSync, writeFileSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import { fakeProgram } from '../../platform/testing/fake-program'
import { PATIENCE_MS } from './application'

// Stands in for the system's dialog in every application that is started from here; without an answer it is cancelled.
const dialog = fakeProgram('zenity', 'answer="$0.answer"; cat "$answer" && rm "$answer"')
const answer = `${dialog.file}.answer`

/** Answers the dialog that `ask` opens. */
export async function chooseFiles(files: string[], ask: () => Promise<unknown>): Promise<void> {
  writeFileSync(answer, `${files.join('\n')}\n`)
  await ask()
  // Measures use this too, without the test runner and its ways to wait.
  for (const begun = performance.now(); existsSync(answer); await wait(30))
    if (performance.now() - begun > PATIENCE_MS) throw new Error('No dialog was opened')
}
