import { ChevronDown } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { Menu, MenuItem } from '../../../ui/kit/menu'
import { useToast } from '../../../ui/toast/toast'
import {
  AI_IMAGE_COLOR_SCHEMES,
  AI_IMAGE_LANGUAGES,
  AI_IMAGE_SCENE_TYPES,
  AI_IMAGE_SIZES,
  MAX_SCENE_TYPES,
  PRIMARY_CODES,
} from '../codes'
import './option-controls.css'

interface OptionProps {
  value: number
  onChange: (value: number) => void
}

interface ChoicesProps extends OptionProps {
  options: readonly { code: number; label: ReactNode }[]
  columns: number
  className?: string
  /** A last choice that leads to others. */
  children?: ReactNode
}

const Choices = ({ value, onChange, options, columns, className, children }: ChoicesProps) => (
  <div className={classNames('ai-choices', className)} style={{ '--n': columns } as CSSProperties}>
    {options.map(({ code, label }) => (
      <button
        key={code}
        type="button"
        className={classNames('ai-choice', code === value && 'is-active')}
        aria-pressed={code === value}
        onClick={() => onChange(code)}
      >
        {label}
      </button>
    ))}
    {children}
  </div>
)

interface MoreChoicesProps extends OptionProps {
  options: readonly { code: number; label: ReactNode }[]
  /** Accessible name. */
  label: string
}

/** Shows the choice itself when it comes from the list. */
function MoreChoices({ value, onChange, options, label }: MoreChoicesProps) {
  const { t } = useI18n()
  const chosen = options.find(({ code }) => code === value)
  return (
    <Menu
      label={label}
      align="end"
      className="ai-choices__more scroll"
      trigger={
        <button type="button" className={classNames('ai-choice', chosen && 'is-active')} aria-label={label}>
          {chosen?.label ?? t('aiImage.more')}
          <ChevronDown className="i i-14" />
        </button>
      }
    >
      {options.map(({ code, label: name }) => (
        <MenuItem key={code} selected={code === value} onSelect={() => onChange(code)}>
          {name}
        </MenuItem>
      ))}
    </Menu>
  )
}

export const SizeOptionGrid = ({ codes = [0, 1], ...choice }: OptionProps & { codes?: readonly number[] }) => (
  <Choices
    {...choice}
    columns={codes.length}
    options={AI_IMAGE_SIZES.map(({ label, outline }, code) => ({
      code,
      label: (
        <>
          <i className="ai-choice__shape" style={outline} />
          {label}
        </>
      ),
    })).filter(({ code }) => codes.includes(code))}
  />
)

export const CountOptionGrid = ({ counts, ...choice }: OptionProps & { counts: readonly number[] }) => (
  <Choices
    {...choice}
    className="num"
    columns={counts.length}
    options={counts.map((count) => ({ code: count, label: count }))}
  />
)

export function LanguageGrid(choice: OptionProps) {
  const { t } = useI18n()
  const options = AI_IMAGE_LANGUAGES.map((key, code) => ({ code, label: t(key) }))
  return (
    <Choices {...choice} columns={3} options={options.slice(0, PRIMARY_CODES)}>
      <MoreChoices {...choice} options={options.slice(PRIMARY_CODES)} label={t('aiImage.moreLanguages')} />
    </Choices>
  )
}

export function ColorSchemePicker(choice: OptionProps) {
  const { t } = useI18n()
  const options = AI_IMAGE_COLOR_SCHEMES.map(({ label, colors }, code) => ({
    code,
    label: (
      <>
        <span className="ai-choice__dots" aria-hidden="true">
          {colors.map((color) => (
            <b key={color} style={{ background: color }} />
          ))}
        </span>
        <span>{t(label)}</span>
      </>
    ),
  }))
  return (
    <Choices {...choice} className="ai-choices--start" columns={2} options={options.slice(0, PRIMARY_CODES)}>
      <MoreChoices {...choice} options={options.slice(PRIMARY_CODES)} label={t('aiImage.moreColors')} />
    </Choices>
  )
}

interface SceneTypeChecksProps {
  /** In the order of choosing. */
  types: readonly number[]
  onTypesChange: (types: number[]) => void
}

export function SceneTypeChecks({ types, onTypesChange }: SceneTypeChecksProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const toggle = (code: number) => {
    if (types.includes(code)) return onTypesChange(types.filter((type) => type !== code))
    if (types.length >= MAX_SCENE_TYPES) return toast(t('aiImage.toast.maxScenes', { max: MAX_SCENE_TYPES }))
    onTypesChange([...types, code])
  }
  return (
    <div className="ai-choices ai-choices--start">
      {Object.entries(AI_IMAGE_SCENE_TYPES).map(([code, label]) => {
        const isChosen = types.includes(Number(code))
        return (
          <label key={code} className={classNames('ai-choice', isChosen && 'is-active')}>
            <input type="checkbox" className="check" checked={isChosen} onChange={() => toggle(Number(code))} />
            <span>{t(label)}</span>
          </label>
        )
      })}
    </div>
  )
}
