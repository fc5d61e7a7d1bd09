import type { CloudItem } from '../../../../common/records/cloud'
import { type AssetPickerLocation, CloudAssetPicker } from '../../../library/asset-picker/cloud-asset-picker'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { UserVoicePickerDialog } from '../../../voice/picker-dialog'
import { reasonOf } from '../document/ask'
import { takeMusic, takePictures, takeSource } from '../document/fill-slots'
import type { ReplicateForm } from '../document/replicate-form'
import { toCloudItem } from '../document/slot-asset'
import { imageSlot, PROJECT_KEY, type SlotKind } from '../document/slots'

interface SlotPickersProps {
  form: ReplicateForm
  /** What is being chosen; nothing while all pickers are closed. */
  kind: SlotKind | null
  onClose: () => void
  onSourceTaken: () => void
}

export function SlotPickers({ form, kind, onClose, onSourceTaken }: SlotPickersProps) {
  const { toastError } = useToast()
  const state = useStore(form.store, (now) => now)
  if (kind === 'voice')
    return <UserVoicePickerDialog open onClose={onClose} onPick={(userVoice) => form.set({ userVoice, voice: null })} />
  if (!kind) return null

  const held = kind === 'source' ? [] : kind === 'bgm' ? [state.bgm] : state[imageSlot(kind).field]
  const take = (items: readonly CloudItem[]) => {
    const [first] = items
    if (kind === 'bgm') return takeMusic(form, first)
    if (kind !== 'source') return takePictures(form, kind, items)
    // Nothing chosen means that the present video stays.
    if (!first) return
    takeSource(form, first)
    onSourceTaken()
  }
  const confirm = (items: CloudItem[], { projectId }: AssetPickerLocation) => {
    if (items.length && projectId > 0) form.set({ projectId })
    try {
      take(items)
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.dropFailed'))
    }
  }
  return (
    <CloudAssetPicker
      key={kind}
      open
      kind={kind}
      maxCount={1}
      initialSelected={held.flatMap((asset) => (asset ? toCloudItem(asset) : []))}
      cacheKey={`${PROJECT_KEY}:${kind}`}
      projectKey={PROJECT_KEY}
      onProjectChange={(projectId) => projectId > 0 && form.set({ projectId })}
      onClose={onClose}
      onConfirm={confirm}
    />
  )
}
