/*
 * Draws the tabs, the search field and, in the 'ai' view, a second row of kinds. It keeps no state
 * itself: values come from the drive's store, and each choice is handed to a method of the drive.
 */
import { useI18n } from '../../i18n/locale'
import { Segmented, TabBar } from '../../ui/kit/tabs'
import { SearchField } from '../../ui/kit/text-fields'
import { useStore } from '../../ui/store'
import { AI_GEN_LABELS, AI_GEN_TYPES, type BusinessView } from './document/business-outputs'
import type { CloudDrive } from './document/cloud-drive'
import './drive-header.css'
import type { DriveTab } from './document/drive-places'

const TABS = [
  { value: 'video', labelKey: 'mixCloud.filter.video' },
  { value: 'music', labelKey: 'mixCloud.filter.music' },
  { value: 'image', labelKey: 'mixCloud.filter.image' },
  { value: 'remix', labelKey: 'mixCloud.business.remix' },
  { value: 'clone', labelKey: 'mixCloud.business.clone' },
  { value: 'ai', labelKey: 'mixCloud.business.ai' },
] as const

/**
 * A new business view must be added here too: the compiler trusts this predicate, and a value left
 * out would reach switchTab.
 */
const isBusinessView = (value: DriveTab | BusinessView): value is BusinessView =>
  value === 'remix' || value === 'clone' || value === 'ai'

/** Chooses what kind of files is listed, or the outputs of which tasks. */
export function DriveHeader({ drive }: { drive: CloudDrive }) {
  const { t } = useI18n()
  // An open business view comes before the tab: with 'remix' over 'video', the bar gets 'remix'.
  // The kinds become strings for the control, so a choice is looked up again by its text, and one
  // that matches none counts as 4.
  const { activeTab, businessView, aiGenType, keyword } = useStore(drive, (state) => state)
  return (
    <>
      <header className="drive-header">
        <TabBar<DriveTab | BusinessView>
          label={t('mixCloud.title.myAssets')}
          tabs={TABS.map(({ value, labelKey }) => ({ value, label: t(labelKey) }))}
          value={businessView ?? activeTab}
          onChange={(value) => (isBusinessView(value) ? drive.switchBusinessView(value) : drive.switchTab(value))}
        />
        <SearchField
          placeholder={t('mixCloud.search.placeholder')}
          aria-label={t('mixCloud.search.placeholder')}
          value={keyword}
          onChange={(event) => drive.search(event.target.value)}
        />
      </header>
      {businessView === 'ai' && (
        <div className="drive-header__kinds">
          <Segmented
            label={t('mixCloud.business.ai')}
            tabs={AI_GEN_TYPES.map((type) => ({ value: String(type), label: t(AI_GEN_LABELS[type]) }))}
            value={String(aiGenType)}
            onChange={(value) => drive.showAiGenType(AI_GEN_TYPES.find((type) => String(type) === value) ?? 4)}
          />
        </div>
      )}
    </>
  )
}
