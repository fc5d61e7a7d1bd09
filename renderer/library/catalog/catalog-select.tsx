import { ChevronDown, PencilLine, Trash2 } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { IconButton } from '../../ui/kit/button'
import { Popover } from '../../ui/kit/popover'
import { CatalogName } from './catalog-name'
import { type CatalogNode, findCatalogNode } from './catalog-tree'
import { type CatalogEdits, isEditable } from './use-catalog-actions'

export interface CatalogSelectProps {
  label: string
  catalogs: readonly CatalogNode[]
  value: number
  /** Shown where no catalog is chosen. */
  placeholder: string
  disabled: boolean
  edits: CatalogEdits
  onChange: (id: number) => void
  onOpen: () => void
}

/** The compact picker's drop-down: the top level to choose from, each entry with its own buttons. */
export function CatalogSelect({ label, value, placeholder, disabled, onOpen, ...list }: CatalogSelectProps) {
  const { fromChinese } = useI18n()
  const [open, setOpen] = useState(false)
  const selected = findCatalogNode(list.catalogs, value)
  const name = selected?.shared ? fromChinese(selected.name) : selected?.name
  return (
    <Popover
      label={label}
      open={open && !disabled}
      onOpenChange={(opens) => {
        setOpen(opens)
        if (opens) onOpen()
      }}
      className="catalog-options scroll"
      trigger={
        <button
          type="button"
          className="ui-select__trigger catalog-select"
          aria-label={name ? `${label} ${name}` : label}
          disabled={disabled}
        >
          {selected ? <CatalogName catalog={selected} /> : <span className="cut is-placeholder">{placeholder}</span>}
          <ChevronDown className="i i-14" />
        </button>
      }
    >
      <CatalogOptions {...list} value={value} onLeave={() => setOpen(false)} />
    </Popover>
  )
}

type CatalogOptionsProps = Pick<CatalogSelectProps, 'catalogs' | 'value' | 'edits' | 'onChange'> & {
  onLeave: () => void
}

function CatalogOptions({ catalogs, value, edits, onChange, onLeave }: CatalogOptionsProps) {
  const { t } = useI18n()
  const list = useRef<HTMLUListElement>(null)
  useEffect(() => list.current?.querySelector<HTMLElement>('[aria-current]')?.focus(), [])

  const leaveAnd = (action: () => void) => () => {
    onLeave()
    action()
  }
  return (
    <ul ref={list} onKeyDown={moveByArrow}>
      {catalogs.map((catalog) => (
        <li key={catalog.id} className="catalog-option">
          <button
            type="button"
            className="catalog-option__name"
            aria-current={catalog.id === value || undefined}
            onClick={leaveAnd(() => onChange(catalog.id))}
          >
            <CatalogName catalog={catalog} />
          </button>
          {isEditable(catalog) && (
            <IconButton label={t('mixCloud.rename')} onClick={leaveAnd(() => edits.rename(catalog))}>
              <PencilLine className="i i-14" />
            </IconButton>
          )}
          {isEditable(catalog) && edits.remove && (
            <IconButton label={t('mixCloud.delete')} onClick={leaveAnd(() => edits.remove?.(catalog))}>
              <Trash2 className="i i-14" />
            </IconButton>
          )}
        </li>
      ))}
    </ul>
  )
}

function moveByArrow(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  if (!step) return
  event.preventDefault()
  const names = [...event.currentTarget.querySelectorAll<HTMLElement>('.catalog-option__name')]
  const current = names.findIndex((name) => name.parentElement?.contains(document.activeElement))
  names.at((current + step) % names.length)?.focus()
}
