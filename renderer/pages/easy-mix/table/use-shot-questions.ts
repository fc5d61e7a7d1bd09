import { useCallback, useState } from 'react'
import type { EasyMixSelection } from '../document/records'
import { withoutMaterial } from '../saving/choices'
import type { OpenTask } from '../saving/open-task'
import type { ShotOperations } from '../shots/use-shot-operations'
import type { RowQuestionKind } from './row-question'

interface QuestionOptions {
  task: OpenTask | undefined
  operations: ShotOperations
  /** Ends the typing of new lines before the old ones come back. */
  onRestore: () => void
  onDeleted: (shotId: string) => void
}

/** What is asked before something of a row is lost, and what follows a yes. */
export function useShotQuestions({ task, operations, onRestore, onDeleted }: QuestionOptions) {
  const [question, setQuestion] = useState<RowQuestionKind>()
  const close = useCallback(() => setQuestion(undefined), [])
  const askDeleteShot = useCallback(
    (shotId: string) => {
      const shot = task?.getShots().find((known) => known.shotId === shotId)
      if (shot) setQuestion({ kind: 'shot', shot })
    },
    [task],
  )
  const askDeleteMaterial = useCallback(
    (shotId: string, materialId: string) => {
      const held: EasyMixSelection['localByShot'] = task?.getState().choices.localByShot ?? {}
      const name = held[shotId]?.find(({ id }) => id === materialId)?.name ?? ''
      setQuestion({ kind: 'material', shotId, materialId, name })
    },
    [task],
  )
  const confirm = async (asked: RowQuestionKind) => {
    if (asked.kind === 'material') {
      task?.changeChoices((choices) => withoutMaterial(choices, asked.shotId, asked.materialId))
      close()
    } else if (asked.kind === 'shot') {
      if (!(await operations.deleteShot(asked.shot.shotId))) return
      onDeleted(asked.shot.shotId)
      close()
    } else {
      onRestore()
      if (await operations.restoreOriginalScript()) close()
    }
  }
  return {
    question,
    close,
    confirm,
    askDeleteShot,
    askDeleteMaterial,
    askRestore: () => setQuestion({ kind: 'script' }),
  }
}
