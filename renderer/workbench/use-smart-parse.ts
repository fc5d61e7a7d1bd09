import { type RefObject, useMemo, useState } from 'react'
import type { SmartParseResult } from '../../common/records/remix'
import { translate } from '../i18n/translate'
import { useToast } from '../ui/toast/toast'
import type { RemakeRuns } from './remake-runs'
import type { WorkbenchNavigation } from './workbench-context'

type Source = { url: string } | { localFile: string }

const spokenRows = ({ pipeline: { semanticSegments, textSegments } }: SmartParseResult): string[] =>
  (semanticSegments?.length ? semanticSegments : (textSegments ?? [])).map(({ text }) => text)

/** Reads the spoken text of a video into the script rows. */
export function useSmartParse(
  runs: RemakeRuns,
  navigation: RefObject<WorkbenchNavigation>,
  setScriptRows: (rows: string[]) => void,
) {
  const { toast, toastError } = useToast()
  const [lastResult, setLastResult] = useState<SmartParseResult | null>(null)

  const parse = useMemo(() => {
    const take = (result: SmartParseResult, source: Source) => {
      const rows = spokenRows(result)
      setScriptRows(rows)
      setLastResult(result)
      if (result.pipeline.fullText?.trim()) {
        toast(translate('workbench.localParseDone'))
        navigation.current.onNavigateToAiEditor(rows)
      } else toast(translate('url' in source ? 'workbench.noSpeechFromLink' : 'workbench.noSpeechFromFile'))
    }
    return (source: Source) =>
      runs.exclusively(async (matters) => {
        try {
          const result = await window.smartParse.run(source)
          if (matters()) take(result, source)
          return true
        } catch (failure) {
          if (matters()) toastError(failure)
          return false
        }
      })
  }, [runs, navigation, setScriptRows, toast, toastError])

  return { lastResult, parse }
}
