import { memo } from 'react'
import { twoDigits } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { CoverPicture } from '../../../playback/variant-player/cover-picture'
import type { VariantCover } from '../../../playback/variant-player/variant-cover'
import { CoverPlayButton } from '../../../playback/video-cover/cover-play-button'
import { PictureTick } from '../../../ui/media/picture-tick'
import './variant-card.css'

/** Empty for a length that says nothing. */
export function formatComboDuration(seconds: number): string {
  if (!(seconds > 0)) return ''
  const whole = Math.round(seconds)
  return `${Math.floor(whole / 60)}:${twoDigits(whole % 60)}`
}

interface VariantCardProps {
  id: string
  index: number
  seconds: number
  cover: VariantCover
  isOpen: boolean
  isTicked: boolean
  onOpen: (id: string) => void
  onTick: (id: string) => void
}

export const EasyMixVariantCard = memo(function EasyMixVariantCard({
  id,
  index,
  seconds,
  cover,
  ...card
}: VariantCardProps) {
  const { t } = useI18n()
  const title = t('easyMixPreviewPane.previewComboTitle', { index })
  return (
    <div className={card.isOpen ? 'easy-mix-variant is-open' : 'easy-mix-variant'}>
      <button
        type="button"
        className="easy-mix-variant__open"
        title={title}
        data-testid={`easy-mix-preview-pick-${index}`}
        onClick={() => card.onOpen(id)}
      >
        <span className="easy-mix-variant__blank">{t('easyMixPreviewPane.comboIndex', { index })}</span>
        <CoverPicture url={cover.url} sprite={cover.sprite} />
        <span className="tag tag--film corner corner--bl num">
          {[index, formatComboDuration(seconds)].filter(Boolean).join(' · ')}
        </span>
      </button>
      <CoverPlayButton playAriaLabel={title} onPlay={() => card.onOpen(id)} />
      <PictureTick
        checked={card.isTicked}
        aria-label={t('easyMixPreviewPane.selectComboAria', { index })}
        data-testid={`easy-mix-preview-check-${index}`}
        onCheckedChange={() => card.onTick(id)}
      />
    </div>
  )
})
