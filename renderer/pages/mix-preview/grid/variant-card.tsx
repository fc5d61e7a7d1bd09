import { type CSSProperties, memo } from 'react'
import type { PreviewVariant } from '../../../../common/records/variant'
import { useI18n } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { CoverPicture } from '../../../playback/variant-player/cover-picture'
import { classNames } from '../../../ui/kit/class-names'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { ProgressBar } from '../../../ui/kit/states'
import { PictureTick } from '../../../ui/media/picture-tick'
import type { DuplicateRate } from '../variants/duplicate-rates'
import './variant-card.css'

export interface VariantCardProps {
  variant: PreviewVariant
  name: string
  coverUrl?: string
  coverSprite?: CSSProperties
  rate?: DuplicateRate
  /** Is in the player. */
  isShown: boolean
  isTicked: boolean
  /** From 0 to 1 while it is exported. */
  exported?: number
  onShow: (id: string) => void
  onToggle: (id: string) => void
}

const twoDecimals = (percent: number) => percent.toFixed(2)

export const VariantCard = memo(function VariantCard(props: VariantCardProps) {
  const { variant, name, coverUrl, coverSprite, rate, isShown, isTicked, exported, onShow, onToggle } = props
  const { id, index, durationSeconds } = variant
  const { t } = useI18n()
  return (
    <div className={classNames('variant-card', isShown && 'is-shown')}>
      <button type="button" className="variant-card__main" aria-current={isShown} onClick={() => onShow(id)}>
        <span className="variant-card__blank" aria-hidden="true">
          {name}
        </span>
        <CoverPicture url={coverUrl} sprite={coverSprite} testId={`mix-variant-cover-sprite-${index}`} />
        {!isShown && <span className="variant-card__veil" data-testid={`mix-variant-veil-${index}`} />}
        <span className="variant-card__caption">
          <span className="cut" title={name}>
            {name}
          </span>
          <span className="num">{formatClock(durationSeconds)}</span>
        </span>
      </button>
      {rate && (
        <span
          className="tag tag--film variant-card__rate"
          data-testid={`mix-variant-duplicate-rate-${index}`}
          data-instant-tip={t('mixPreview.duplicate.badgeTitle', {
            video: twoDecimals(rate.video),
            text: twoDecimals(rate.text),
            voice: twoDecimals(rate.voice),
            bgm: twoDecimals(rate.bgm),
          })}
        >
          {t('mixPreview.duplicate.badge', { rate: twoDecimals(rate.overall) })}
        </span>
      )}
      {exported !== undefined && (
        <div className="variant-card__exporting" data-testid={`mix-variant-exporting-${index}`}>
          <DotsSpinner />
          {t('mixPreview.variant.exporting')}
          <ProgressBar percent={exported * 100} label={t('mixPreview.variant.exporting')} />
        </div>
      )}
      <PictureTick
        checked={isTicked}
        onCheckedChange={() => onToggle(id)}
        aria-label={t('mixPreview.variant.selectLabel', { index })}
        data-testid={`mix-variant-select-${index}`}
      />
    </div>
  )
})
