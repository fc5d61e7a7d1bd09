import { translate } from '../../../i18n/translate'
import './work-skeletons.css'

const COUNTS = { strip: 6, grid: 12 }

/** Cards in the shape of the works that come. */
export function WorkSkeletonGrid({ variant }: { variant: keyof typeof COUNTS }) {
  return (
    <div className={`works-${variant}`} role="status" aria-label={translate('common.loading')}>
      {Array.from({ length: COUNTS[variant] }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
        <div key={index} className="work-skeleton" aria-hidden="true">
          <div className="skel" />
          <div className="skel" />
          <div className="skel" />
        </div>
      ))}
    </div>
  )
}
