import { useEffect, useRef, useState } from 'react'
import { useLatest } from '../../../ui/use-latest'
import { useLiveValue } from './use-live-value'

export interface WrittenText {
  value: string
  write: (text: string) => void
  /** To be called when the focus leaves the field. */
  leave: () => void
  /** Ends the writing without a report; the field shows this until the project answers. */
  settle: (text: string) => void
}

/**
 * A text of the project in a field. While the user writes, only what he writes is shown, since the project answers late
 * and the caret would jump. `onWritten` gets an edited text once, when the field is left or taken away with its selection.
 */
export function useWrittenText(text: string, onWritten: (text: string) => void): WrittenText {
  const [shown, setShown] = useLiveValue(text)
  const [written, setWritten] = useState<string>()
  const edited = useRef<string>(undefined)
  const report = useLatest(onWritten)

  const settle = (last: string) => {
    edited.current = undefined
    setWritten(undefined)
    setShown(last)
  }
  useEffect(
    () => () => {
      if (edited.current !== undefined) report.current(edited.current)
      edited.current = undefined
    },
    [report],
  )
  return {
    value: written ?? shown,
    settle,
    write(next) {
      edited.current = next
      setWritten(next)
    },
    leave() {
      const last = edited.current
      if (last === undefined) return
      settle(last)
      onWritten(last)
    },
  }
}
