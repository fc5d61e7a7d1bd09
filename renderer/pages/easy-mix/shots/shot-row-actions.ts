import type { DragEvent, KeyboardEvent, PointerEvent } from 'react'

/** What a row asks of the table. The object never changes, so that typing draws one row only. */
export interface ShotRowActions {
  /** Opens the compare panel, with one of the shot's materials first. */
  compare: (shotId: string, materialId?: string) => void
  askDeleteShot: (shotId: string) => void
  askDeleteMaterial: (shotId: string, materialId: string) => void
  insertBelow: (shotId: string) => void
  saveClip: (shotId: string) => void
  toggleClip: (shotId: string) => void
  markOriginal: (shotId: string, isUsed: boolean) => void
  measured: (aspectRatio: number) => void
  dragOver: (shotId: string, event: DragEvent<HTMLElement>) => void
  dragLeave: (event: DragEvent<HTMLElement>) => void
  drop: (shotId: string, event: DragEvent<HTMLElement>) => void
  startRowDrag: (shotId: string, event: PointerEvent<HTMLElement>) => void
  moveRowByKey: (shotId: string, event: KeyboardEvent<HTMLElement>) => void
}
