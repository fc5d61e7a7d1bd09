import { ChevronDown } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { classNames } from '../../../ui/kit/class-names'
import { Menu, MenuItem } from '../../../ui/kit/menu'
import { FONT_CATALOG, type FontEntry, findFont } from '../../../ui/theme/font-catalog'
import { ensureBundledFont, preloadBundledFonts } from '../../../ui/theme/load-fonts'
import './font-select.css'

export interface FontSelectProps {
  /** Without a family the first choice is `noFont`. */
  family?: string
  onChange: (family: string | undefined) => void
  label: string
  /** Headings of the system's fonts and of the application's own. */
  groups: Readonly<Record<FontEntry['source'], I18nKey>>
  /** Names the choice of no font. Without it there is none. */
  noFont?: string
  /** Stands above the dialogs. */
  raised?: boolean
  'data-testid'?: string
}

/** A choice of fonts, each written in itself. */
export function FontSelect({ family, onChange, label, groups, noFont, raised, ...rest }: FontSelectProps) {
  const { t, locale } = useI18n()
  const nameOf = ({ label, family }: FontEntry) => (locale === 'zh-CN' ? label : family)
  const current = family || !noFont ? findFont(family ?? '') : undefined
  const choose = (font: FontEntry) => {
    void ensureBundledFont(font)
    onChange(font.family)
  }
  const items = (source: FontEntry['source']) => (
    <>
      <p className="font-select__group">{t(groups[source])}</p>
      {FONT_CATALOG.filter((font) => font.source === source).map((font) => (
        <MenuItem key={font.id} selected={font === current} onSelect={() => choose(font)}>
          <span style={{ fontFamily: font.cssFamily }}>{nameOf(font)}</span>
        </MenuItem>
      ))}
    </>
  )
  return (
    <Menu
      label={label}
      className={classNames('font-select__list scroll', raised && 'is-raised')}
      onOpenChange={(open) => open && void preloadBundledFonts()}
      trigger={
        <button
          type="button"
          className="ui-select__trigger w-full"
          aria-label={label}
          data-testid={rest['data-testid']}
        >
          <span className="cut" style={{ fontFamily: current?.cssFamily }}>
            {current ? nameOf(current) : noFont}
          </span>
          <ChevronDown className="i i-14" />
        </button>
      }
    >
      {noFont && (
        <MenuItem selected={!current} onSelect={() => onChange(undefined)}>
          {noFont}
        </MenuItem>
      )}
      {items('platform')}
      {items('bundled')}
    </Menu>
  )
}
