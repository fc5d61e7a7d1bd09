import { useState } from 'react'
import { MixSettingsDrawer } from '../pages/mix-preview/settings/mix-settings-drawer'
import { Button } from '../ui/kit/button'

export function MixRules() {
  const [open, setOpen] = useState(false)
  return (
    <div className="gallery__page">
      <Button variant="secondary" onClick={() => setOpen(true)}>
        混剪规则设置
      </Button>
      <MixSettingsDrawer open={open} onClose={() => setOpen(false)} />
    </div>
  )
}
