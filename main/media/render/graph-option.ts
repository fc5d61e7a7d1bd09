// FFmpeg's versions take a filter graph in different ways; the first that this one accepts is kept.
import { isFilterScriptUnsupported } from './encode'

/** A file until version 7, a file since, and within the command, whose length is limited. */
const FORMS: ((script: string, text: string) => string[])[] = [
  (script) => ['-filter_complex_script', script],
  (script) => ['-/filter_complex', script],
  (_script, text) => ['-filter_complex', text],
]
let accepted = 0

export async function withGraphArgs<T>(
  script: string,
  text: string,
  run: (graphArgs: string[]) => Promise<T>,
): Promise<T> {
  for (let form = accepted; ; form++) {
    const graphArgs = FORMS[form]?.(script, text) ?? []
    try {
      return await run(graphArgs)
    } catch (failure) {
      if (!isFilterScriptUnsupported(failure) || form + 1 >= FORMS.length) throw failure
      accepted = Math.max(accepted, form + 1)
    }
  }
}
