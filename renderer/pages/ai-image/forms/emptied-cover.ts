import { createHotCoverState, type HotCoverFormState } from '../form-cache'

/** Takes out what belongs to the mode on show; the other one keeps its pictures and texts. */
export function emptiedCover({ mode }: HotCoverFormState): Partial<HotCoverFormState> {
  const { batchImages, batchInstructions, sizeCode, reuseTaskIds, ...single } = createHotCoverState()
  if (mode === 'batch') return { batchImages, batchInstructions, sizeCode, reuseTaskIds }
  return { ...single, sizeCode, reuseTaskIds }
}
