import { useEffect, useRef } from 'react'
import type { TaskShot } from '../../../../../common/records/remix'
import { translate } from '../../../../i18n/translate'
import { useLatest } from '../../../../ui/use-latest'
import { chatRewriteFormKey, readChatRewriteForm, rewriteShotsInChat } from './rewrite-in-chat'
import type { ScriptChat } from './script-chat'
import { useStoredForm } from './stored-form'
import { readTemplateForm, templateFormKey, templateQuestion, templateRequest } from './template-form'
import { runAiTemplateJobs } from './template-job'

/** Both ways to have script tables written, with the forms they are filled in by. */
export function useGenerations(chat: ScriptChat, shots: readonly TaskShot[]) {
  const { taskId } = chat
  const allIds = shots.map(({ shotId }) => shotId)
  const [template, setTemplate] = useStoredForm(templateFormKey(taskId), readTemplateForm)
  const [rewrite, setRewrite] = useStoredForm(chatRewriteFormKey(taskId), (stored) =>
    readChatRewriteForm(stored, allIds),
  )
  // Other shots make another choice.
  const idList = allIds.join()
  const chosenFrom = useRef(idList)
  useEffect(() => {
    if (chosenFrom.current === idList) return
    chosenFrom.current = idList
    setRewrite((filled) => ({ ...filled, selectedIds: idList ? idList.split(',') : [] }))
  }, [idList, setRewrite])

  const latestShots = useLatest(shots)
  const startTemplate = () =>
    void chat.run(
      templateQuestion(template),
      (reason) => translate('scriptAssistant.generateFailed', { reason }),
      async (signal) => {
        const [rows = []] = await runAiTemplateJobs(taskId, [templateRequest(template)], signal)
        await chat.typeOutTable(rows, 'template', signal)
      },
    )
  const startRewrite = () => {
    const filled = rewrite.selectedIds.length ? rewrite : { ...rewrite, selectedIds: allIds }
    if (!filled.selectedIds.length) {
      chat.say(translate('scriptAssistant.noShots'))
      return
    }
    const { productName, count } = filled.rewriteForm
    void chat.run(
      translate('scriptAssistant.rewriteRequest', {
        product: productName.trim(),
        shots: filled.selectedIds.length,
        lines: count,
      }),
      (reason) => translate('scriptAssistant.rewriteFailed', { reason }),
      async (signal) => {
        const rows = await rewriteShotsInChat(taskId, filled, latestShots.current, signal)
        await chat.typeOutTable(rows, 'rewrite', signal)
      },
    )
  }
  return {
    template: { filled: template, onChange: setTemplate, start: startTemplate },
    rewrite: { filled: rewrite, onChange: setRewrite, start: startRewrite },
  }
}
