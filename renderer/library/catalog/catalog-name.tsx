import { useI18n } from '../../i18n/locale'
import type { CatalogNode } from './catalog-tree'

export function CatalogName({ catalog: { name, shared } }: { catalog: CatalogNode }) {
  const { t } = useI18n()
  return (
    <>
      <span className="cut" title={name}>
        {name}
      </span>
      {shared && <span className="tag">{t('catalogPicker.shared')}</span>}
    </>
  )
}
