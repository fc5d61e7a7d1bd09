/*
 * Draws one choice as a toggle button that keeps no state of its own: the caller passes `selected`
 * and changes it on click. The tick is hidden from assistive technology, which learns of the
 * choice through `aria-pressed`.
 */
import { Check } from 'lucide-react'
import './settings-tile.css'

export interface SettingsTileProps {
  label: string
  selected: boolean
  onClick: () => void
  testId: string
  /** A colour or a gradient. */
  color?: string
}

export const SettingsTile = ({ label, selected, onClick, testId, color }: SettingsTileProps) => (
  <button
    type="button"
    className="mix-settings-tile"
    style={{ background: color }}
    aria-pressed={selected}
    aria-label={label}
    data-testid={testId}
    onClick={onClick}
  >
    <span className="num">{label}</span>
    {selected && (
      <b>
        <Check className="i i-12" aria-hidden="true" />
      </b>
    )}
  </button>
)
