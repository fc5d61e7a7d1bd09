import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { PanelNav, PanelNavRow } from '../panel-frame'

export const MATERIAL_CATEGORY_NAV = [
  { id: 'mine', labelKey: 'mixMaterialNav.mine', children: [] },
  {
    id: 'ai-gen',
    labelKey: 'mixMaterialNav.aiGen',
    children: [
      { id: 'ai-image', labelKey: 'mixMaterialNav.aiImage' },
      { id: 'ai-video', labelKey: 'mixMaterialNav.aiVideo' },
    ],
  },
] as const

export type MaterialCategory = 'mine' | 'ai-image' | 'ai-video'
/** The categories that have content. */
export const AVAILABLE_MATERIAL_CATEGORIES: ReadonlySet<MaterialCategory> = new Set(['mine'])

export const MATERIAL_CATEGORY_LABELS = {
  mine: 'mixMaterialNav.mine',
  'ai-image': 'mixMaterialNav.aiImage',
  'ai-video': 'mixMaterialNav.aiVideo',
} as const

export interface MaterialCategoryNavProps {
  category: MaterialCategory
  panelActive: boolean
  onChange: (category: MaterialCategory) => void
}

export function MaterialCategoryNav({ category, panelActive, onChange }: MaterialCategoryNavProps) {
  const { t } = useI18n()
  const [expanded, setExpanded] = useState(true)
  useEffect(() => {
    if (panelActive) setExpanded(true)
  }, [panelActive])
  return (
    <PanelNav label={t('mixMaterialNav.aria')} testId="mix-material-category-nav">
      {MATERIAL_CATEGORY_NAV.map(({ id, labelKey, children }) => {
        const [first] = children
        const toggle = () => {
          setExpanded(!expanded)
          if (!expanded && first) onChange(first.id)
        }
        return [
          <PanelNavRow
            key={id}
            active={id === category || children.some((child) => child.id === category)}
            expanded={first ? expanded : undefined}
            testId={`mix-material-nav-${id}`}
            onClick={id === 'mine' ? () => onChange(id) : toggle}
          >
            {t(labelKey)}
          </PanelNavRow>,
          ...(expanded ? children : []).map((child) => (
            <PanelNavRow
              key={child.id}
              nested
              active={child.id === category}
              testId={`mix-material-nav-${child.id}`}
              onClick={() => onChange(child.id)}
            >
              {t(child.labelKey)}
            </PanelNavRow>
          )),
        ]
      })}
    </PanelNav>
  )
}
