import { useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { MaterialCatalogPicker } from '../../library/catalog/material-catalog-picker'
import { ComingSoon } from '../coming-soon'

/** Until the drive is there, its projects can be made and named. */
export function CloudProjects() {
  const { t } = useI18n()
  const [project, setProject] = useState(0)
  return (
    <ComingSoon title={t('nav.item.mix')} purpose="comingSoon.cloudDrive">
      <div className="cloud-projects card">
        <MaterialCatalogPicker
          projectMode
          variant="list"
          showFolderIcon
          addLabel={t('mixCloud.newProject')}
          value={project}
          onChange={setProject}
        />
      </div>
    </ComingSoon>
  )
}
