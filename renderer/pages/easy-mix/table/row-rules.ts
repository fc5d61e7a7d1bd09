import type { MixPrepLayout } from '../document/mix-prep-layout'

/** What holds for all rows; the same object until one of them changes. */
export interface RowRules {
  layout: MixPrepLayout
  /** The task is being edited on its timeline: shots may not come, go or move. */
  locked: boolean
  noSource: boolean
  clipSaving: boolean
  canDelete: boolean
  canInsert: boolean
  isOnlyShot: boolean
  splitting: boolean
  draggable: boolean
  videoUrl: string
  aspectRatio: number
}
