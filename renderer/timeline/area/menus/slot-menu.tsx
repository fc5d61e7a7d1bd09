import { AudioLines, Film, FolderInput, Trash2 } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { clearStoryboardContent, type SlotContent, storyboardContentClipIds } from '../../../model/commands/delete'
import { MenuSeparator } from '../../../ui/kit/menu'
import type { Editor } from '../../state/editor'
import { ActionEntry, Entry, type SectionProps } from './menu-entry'

function ClearEntry({ editor, slotId, content }: { editor: Editor; slotId: string; content: SlotContent }) {
  const { t } = useI18n()
  const count = storyboardContentClipIds(editor.project, slotId, content).length
  const isMaterial = content === 'material'
  const clear = () => {
    const isCleared = editor.edit((project) => clearStoryboardContent(project, slotId, content))
    const done = isMaterial ? 'timeline.toast.storyboardMaterialsCleared' : 'timeline.toast.storyboardVoiceCleared'
    editor.say(isCleared ? done : 'timeline.refusal.locked')
  }
  const refusal = isMaterial ? 'storyboardCtx.noMaterial' : 'storyboardCtx.noVoice'
  return (
    <Entry
      icon={isMaterial ? Film : AudioLines}
      label={t(isMaterial ? 'storyboardCtx.clearMaterial' : 'storyboardCtx.clearVoice')}
      note={count}
      refusal={count > 0 ? undefined : refusal}
      onSelect={clear}
    />
  )
}

export function SlotEntries({ editor, menu }: SectionProps) {
  const { t } = useI18n()
  const slot = menu.clips[0]
  if (!slot) return null
  const refusal = slot.track.locked ? 'timeline.refusal.locked' : undefined
  return (
    <>
      <Entry
        icon={FolderInput}
        label={t('timeline.clip.importAll')}
        refusal={refusal}
        onSelect={() => editor.show({ importSlotId: slot.clip.id })}
      />
      <MenuSeparator />
      <ClearEntry editor={editor} slotId={slot.clip.id} content="material" />
      <ClearEntry editor={editor} slotId={slot.clip.id} content="voice" />
      <MenuSeparator />
      <ActionEntry editor={editor} id="delete" icon={Trash2} label={t('clipCtx.delete')} danger />
    </>
  )
}
