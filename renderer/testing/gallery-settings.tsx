import { Bold, Italic, Underline } from 'lucide-react'
import { useState } from 'react'
import picture from '../account/login/login_bg.jpg'
import { Button } from '../ui/kit/button'
import { Checkbox } from '../ui/kit/choices'
import { ColorPicker, ColorPopoverButton } from '../ui/kit/color-picker'
import { HoverPopover } from '../ui/kit/hover-popover'
import { NumericField } from '../ui/kit/numeric-field'
import { PictureLightbox } from '../ui/kit/picture-lightbox'
import { EffectGroup, SettingsRow, StyleToggleButton } from '../ui/kit/settings-row'
import { SettingsSwitch } from '../ui/kit/settings-switch'
import { useLoadMoreFeedback } from '../ui/kit/use-load-more-feedback'
import { VerticalSlider } from '../ui/kit/vertical-slider'
import { Cell, Row } from './gallery-layout'

export function SettingsRows() {
  const [color, setColor] = useState('#ff7a45')
  const [size, setSize] = useState(32)
  const [angle, setAngle] = useState(-45)
  const [bold, setBold] = useState(true)
  const [shadow, setShadow] = useState(false)
  return (
    <Cell title="设置行 SettingsRow / 数值 NumericField">
      <div style={{ width: '100%' }}>
        <SettingsRow label="字号">
          <NumericField slider value={size} min={1} max={100} ariaLabel="字号" onChange={setSize} />
        </SettingsRow>
        <SettingsRow label="样式">
          <span className="tg">
            <StyleToggleButton title="加粗" active={bold} onClick={() => setBold(!bold)}>
              <Bold className="i" />
            </StyleToggleButton>
            <StyleToggleButton title="下划线" active={false} onClick={() => {}}>
              <Underline className="i" />
            </StyleToggleButton>
            <StyleToggleButton title="斜体" active={false} onClick={() => {}}>
              <Italic className="i" />
            </StyleToggleButton>
          </span>
          <ColorPopoverButton value={color} onChange={setColor} />
        </SettingsRow>
        <Checkbox checked={shadow} onCheckedChange={setShadow}>
          阴影
        </Checkbox>
        <EffectGroup disabled={!shadow}>
          <SettingsRow label="角度">
            <NumericField slider value={angle} min={-180} max={180} suffix="°" ariaLabel="角度" onChange={setAngle} />
          </SettingsRow>
        </EffectGroup>
      </div>
    </Cell>
  )
}

export const Colors = () => (
  <Cell title="颜色 ColorPicker">
    <div className="pop">
      <ColorPicker value="#ff7a45" onChange={() => {}} />
    </div>
  </Cell>
)

export function SmallParts() {
  const [on, setOn] = useState(true)
  const [volume, setVolume] = useState(60)
  const [shown, setShown] = useState(false)
  const { busy, start } = useLoadMoreFeedback({})
  return (
    <Cell title="开关 / 悬停气泡 / 竖滑杆 / 大图 / 查看更多">
      <Row>
        <SettingsSwitch checked={on} label="启用" onChange={setOn} />
        <SettingsSwitch checked={!on} label="启用" onChange={() => setOn(!on)} />
        <HoverPopover trigger={<Button variant="ghost">BGM音量设置</Button>} label="BGM音量设置" side="top">
          <div style={{ display: 'grid', justifyItems: 'center', gap: 8, padding: '12px 14px' }}>
            {volume}
            <VerticalSlider value={volume} onValueChange={setVolume} aria-label="BGM音量设置" />
          </div>
        </HoverPopover>
        <VerticalSlider value={volume} onValueChange={setVolume} aria-label="音量" />
        <Button variant="secondary" onClick={() => setShown(true)}>
          放大查看
        </Button>
        <Button variant="secondary" busy={busy} onClick={start}>
          查看更多
        </Button>
      </Row>
      <PictureLightbox src={shown ? picture : null} name="示例" onClose={() => setShown(false)} />
    </Cell>
  )
}
