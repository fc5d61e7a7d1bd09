import { translate } from '../../../i18n/translate'
import './work-skeletons.css'

interface WorkSkeletonsProps {
  /** Of the list that comes. */
  className: string
  count: number
}

/** Cards in the shape of those that come. */
export function WorkSkeletons({ className, count }: WorkSkeletonsProps) {
  return (
    <div className={className} role="status" aria-label={translate('common.loading')}>
      {Array.from({ length: count }, (_, index) => (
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
