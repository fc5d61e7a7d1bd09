import { useMemo, useState } from 'react'
import { type ArrangeCounts, arrangeProject, DEFAULT_ARRANGE_OPTIONS } from '../../../model/tidy/arrange'
import { ArrangeDialog, ArrangeResultDialog } from '../../../timeline/arrange-dialog'
import type { EditorSession } from '../session/editor-session'

/** Tidying the timeline: what it would change is shown first, what it changed afterwards. */
export function useArrange(session: EditorSession) {
  const [expected, setExpected] = useState<ArrangeCounts>()
  const [result, setResult] = useState<ArrangeCounts>()
  const callbacks = useMemo(
    () => ({
      onArrange() {
        const { project } = session
        if (project) setExpected(arrangeProject(project, DEFAULT_ARRANGE_OPTIONS).counts)
      },
      onArrangeResult: setResult,
    }),
    [session],
  )
  const start = () => {
    setExpected(undefined)
    session.orders.send('arrangeRequest', { options: DEFAULT_ARRANGE_OPTIONS })
  }
  const dialogs = (
    <>
      {expected && <ArrangeDialog open counts={expected} onClose={() => setExpected(undefined)} onConfirm={start} />}
      {result && <ArrangeResultDialog open counts={result} onClose={() => setResult(undefined)} />}
    </>
  )
  return { callbacks, dialogs }
}
