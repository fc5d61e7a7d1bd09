import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import './scene-tabs.css'

interface SceneTab<Id> {
  id: Id
  label: string
  testId: string
}

interface SceneTabsProps<Id> {
  label: string
  tabs: readonly SceneTab<Id>[]
  active: Id
  onChange: (id: Id) => void
}

export function SceneTabs<Id extends string | number | null>({ label, tabs, active, onChange }: SceneTabsProps<Id>) {
  const { fromChinese } = useI18n()
  return (
    <div className="easy-mix-scenes" role="tablist" aria-label={label}>
      {tabs.map(({ id, label: name, testId }) => (
        <button
          key={id}
          type="button"
          role="tab"
          aria-selected={id === active}
          className={classNames(id === active && 'is-active')}
          data-testid={testId}
          onClick={() => onChange(id)}
        >
          {fromChinese(name)}
        </button>
      ))}
    </div>
  )
}
