/*
 * Keeps the confirmed rules in state above the choice between open and closed, so they outlast
 * each closing. What lies below that choice is mounted afresh on each opening and starts from
 * them. Confirm stores the edited rules and then closes; cancel and a click on the veil just
 * close.
 */
import { useState } from 'react'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { createDefaultMixSettings } from './mix-rules'
import { MixSettingsPanel, type MixSettingsPanelProps } from './mix-settings-panel'
import './mix-settings-drawer.css'

export interface MixSettingsDrawerProps {
  open: boolean
  onClose: () => void
}

/** Keeps the mix rules of its page and shows them at the page's right edge, over what it is positioned in. */
export function MixSettingsDrawer({ open, onClose }: MixSettingsDrawerProps) {
  const [settings, setSettings] = useState(createDefaultMixSettings)
  // Has to stay below the state hook: hooks must run on every render, and the rules must survive
  // while nothing is shown.
  if (!open) return null
  return (
    <OpenDrawer
      value={settings}
      onCancel={onClose}
      onConfirm={(edited) => {
        setSettings(edited)
        onClose()
      }}
    />
  )
}

function OpenDrawer(panel: MixSettingsPanelProps) {
  const frame = useOpeningFocus<HTMLDivElement>()
  return (
    <div className="mix-settings-drawer">
      <div className="mix-settings-drawer__veil" aria-hidden="true" onClick={panel.onCancel} />
      <div ref={frame} className="mix-settings-drawer__panel" tabIndex={-1}>
        <MixSettingsPanel {...panel} />
      </div>
    </div>
  )
}
