import type { DragEvent } from 'react'
import type { EasyMixLocalVideo } from '../document/records'
import type { SplitChrome } from './use-compare'

export interface ShotComparePanelProps {
  pageKey: string
  originalUrl: string
  /** 0 when the page does not know it. */
  originalAspectRatio: number
  startMs: number
  endMs: number
  shotLabel: string
  shotIndex: number
  shotCount: number
  scriptText: string
  rewriteTexts: readonly string[]
  asrJson: unknown
  spriteUrl: string
  indexJson: string
  localVideos: readonly EasyMixLocalVideo[]
  initialLocalId?: string
  /** The chosen cut is being saved. */
  splitConfirming?: boolean
  dropHover?: boolean
  /** Materials fly into a shot that has none. */
  showDropFlyRail?: boolean
  hideMixMaterials?: boolean
  structureLocked?: boolean
  canDeleteShot?: boolean
  onClose: () => void
  onPrevShot: () => void
  onNextShot: () => void
  onDeleteShot: () => void
  onRemoveLocal: (materialId: string) => void
  onSplitConfirm: (scriptOffset: number) => void
  onSplitChromeChange: (chrome: SplitChrome | null) => void
  onMixDragOver: (event: DragEvent<HTMLElement>) => void
  onMixDragLeave: (event: DragEvent<HTMLElement>) => void
  onMixDrop: (event: DragEvent<HTMLElement>) => void
}
