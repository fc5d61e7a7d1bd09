import { translate } from '../../i18n/translate'
import type { CatalogNode } from './catalog-tree'

/** Looked up once, so it reads the same in both languages. */
const SHARED_CATALOG_LABEL = translate('catalogPicker.shared')

export const CatalogName = ({ catalog: { name, shared } }: { catalog: CatalogNode }) => (
  <>
    <span className="cut" title={name}>
      {name}
    </span>
    {shared && <span className="tag">{SHARED_CATALOG_LABEL}</span>}
  </>
)
