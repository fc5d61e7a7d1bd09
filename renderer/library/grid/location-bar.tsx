import { Fragment, type ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import type { FolderCrumb } from '../material/folder-path'
import './location-bar.css'

export interface MaterialsLocationBarProps {
  /** The root first. */
  crumbs: readonly FolderCrumb[]
  rootLabel: string
  onGoToCrumb: (index: number) => void
  breadcrumbTestId?: string
  rootTitleTestId?: string
  className?: string
  separator?: ReactNode
}

/** Says where a grid stands: a title at the root, below it the way back. */
export function MaterialsLocationBar({
  crumbs,
  rootLabel,
  onGoToCrumb,
  breadcrumbTestId,
  rootTitleTestId,
  className,
  separator = '/',
}: MaterialsLocationBarProps) {
  const { t } = useI18n()
  if (crumbs.length <= 1)
    return (
      <h3 className={classNames('location-bar', className)} data-testid={rootTitleTestId}>
        <b>{rootLabel}</b>
      </h3>
    )
  const last = crumbs.length - 1
  return (
    <nav
      className={classNames('location-bar', className)}
      aria-label={t('materialsLocationBar.currentPathAria')}
      data-testid={breadcrumbTestId}
    >
      {crumbs.map(({ id, name }, index) => (
        <Fragment key={id}>
          {index > 0 && <span aria-hidden="true">{separator}</span>}
          <button
            type="button"
            className="cut"
            title={name}
            disabled={index === last}
            aria-current={index === last ? 'location' : undefined}
            onClick={() => onGoToCrumb(index)}
          >
            {name}
          </button>
        </Fragment>
      ))}
    </nav>
  )
}
