import { useI18n } from '../../i18n/locale'
import { StoryboardImportModal } from '../../library/import/storyboard-import-modal'
import { storyboardSlotById } from '../../model/document/lookup'
import { addMaterialsToSlot } from '../editing/add-materials'
import { localizedClipLabel } from '../labels'
import { type Editor, useEditorView } from '../state/editor'

/** Choosing videos for one slot. */
export function SlotImport({ editor }: { editor: Editor }) {
  const { t } = useI18n()
  const slotId = useEditorView(editor, (view) => view.importSlotId)
  const slot = useEditorView(editor, (view) => storyboardSlotById(view.state.project, view.importSlotId))
  if (!slotId || !slot) return null
  const label = [localizedClipLabel(slot, t), slot.secondaryLabel].filter(Boolean).join('  ')
  return (
    <StoryboardImportModal
      storyboardLabel={label}
      onClose={() => editor.show({ importSlotId: undefined })}
      onPick={(payloads) => addMaterialsToSlot(editor, slotId, payloads)}
    />
  )
}
