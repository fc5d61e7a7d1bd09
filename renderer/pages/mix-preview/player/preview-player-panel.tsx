/*
 * Passes the chosen variant and the seek requests on to the player, which fills the panel. The
 * component is memoised, so it renders again only when a prop changes identity; callers should
 * keep onSegmentChange and seekRequest stable. An empty cover address falls back to the thumbnail
 * of the first segment, and without a variant there is no poster.
 */
import { memo } from 'react'
import type { PreviewVariant } from '../../../../common/records/variant'
import { VariantPlayer, type VariantSeekRequest } from '../../../playback/variant-player/variant-player'
import './preview-player-panel.css'

export interface PreviewPlayerPanelProps {
  pageKey: string
  variant?: PreviewVariant
  /** Is being exported: nothing plays. */
  isBusy: boolean
  seekRequest?: VariantSeekRequest
  contentAspectRatio: number
  onSegmentChange: (index: number) => void
}

/**
 * Kept outside the component so that the player gets the same object on every render.
 */
const PLAYER_NODE = { id: '6:251', name: '视频播放器', cornerRadius: 12 }

export const PreviewPlayerPanel = memo(function PreviewPlayerPanel(props: PreviewPlayerPanelProps) {
  const { pageKey, variant, isBusy, seekRequest, contentAspectRatio, onSegmentChange } = props
  return (
    <section className="preview-player" data-tresk-id="6:250" data-tresk-name="右侧预览面板">
      <div className="preview-player__box">
        <VariantPlayer
          node={PLAYER_NODE}
          sy={1}
          mode="composition"
          fillContainer
          variant={variant}
          busy={isBusy}
          poster={variant?.coverUrl || variant?.segments[0]?.thumbnailUrl}
          seekRequest={seekRequest}
          onSegmentChange={onSegmentChange}
          contentAspectRatio={contentAspectRatio}
          activityPageKey={pageKey}
        />
      </div>
    </section>
  )
})
