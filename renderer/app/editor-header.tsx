import { useI18n } from '../i18n/locale'
import { taskIdOfMixEditTab } from '../shell/page-model'
import { UNTITLED_CREATIVE_TITLE } from '../shell/remix-task-title'
import { MixEditHeaderBar } from '../shell/title-bar/mix-edit-header-bar'
import type { EditorFunctions } from './editor-functions'
import type { Navigation, ShellState } from './navigation'

interface EditorHeaderProps {
  state: ShellState
  navigation: Navigation
  editors: EditorFunctions
}

/** The bar of the timeline editor on screen, which answers it by what that editor registered. */
export function EditorHeader({ state, navigation, editors }: EditorHeaderProps) {
  const { t, fromChinese } = useI18n()
  const { current, titles, saveStatuses } = state
  const commands = () => editors.of(current)
  return (
    <MixEditHeaderBar
      key={current}
      saveStatus={saveStatuses[current]}
      projectTitle={fromChinese(titles[current] ?? t('mixEdit.untitledProject'))}
      onProjectTitleChange={(typed) => {
        // Kept in the language in which it is stored, and shown in that of the window.
        const title = typed === t('mixEdit.untitledProject') ? UNTITLED_CREATIVE_TITLE : typed
        navigation.setTitle(current, title)
        navigation.renameTask({ taskId: taskIdOfMixEditTab(current), title })
        commands().commitTitle?.(title)
      }}
      onOpenShortcuts={() => commands().openShortcuts?.()}
      onExport={() => commands().openExport?.()}
    />
  )
}
