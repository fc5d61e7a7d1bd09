import { ArrowDownWideNarrow, Bold, Undo2, Upload } from 'lucide-react'
import { useState } from 'react'
import { Button, IconButton } from '../ui/kit/button'
import { Checkbox, ToggleSwitch } from '../ui/kit/choices'
import { Field } from '../ui/kit/field'
import { RadioGroup, RadioGroupItem } from '../ui/kit/radio-group'
import { RangeSlider } from '../ui/kit/range-slider'
import { SelectMenu } from '../ui/kit/select-menu'
import { Stepper } from '../ui/kit/stepper'
import { Segmented, TabBar } from '../ui/kit/tabs'
import { SearchField, TextArea, TextInput } from '../ui/kit/text-fields'
import { ChipTextField } from '../ui/text-chips/chip-text-field'
import { Cell, Row } from './gallery-layout'

const BUTTONS = [
  ['primary', '开始创作'],
  ['secondary', '取消'],
  ['soft', '一键仿写'],
  ['ghost', '重置'],
  ['danger', '删除'],
] as const

export const Buttons = () => (
  <>
    <Cell title="按钮 Button: 常态 / 悬停 / 按下 / 停用">
      {BUTTONS.map(([variant, text]) => (
        <Row key={variant}>
          <Button variant={variant}>{text}</Button>
          <Button variant={variant} className="is-hover">
            {text}
          </Button>
          <Button variant={variant} className="is-hover is-down">
            {text}
          </Button>
          <Button variant={variant} disabled>
            {text}
          </Button>
        </Row>
      ))}
    </Cell>
    <Cell title="尺寸 / 进行中 / 图标">
      <Row>
        <Button size="sm">sm 12</Button>
        <Button>md 13</Button>
        <Button size="lg">lg 14</Button>
      </Row>
      <Row>
        <Button busy>提交中…</Button>
        <Button variant="secondary">
          <Upload className="i i-14" />
          上传文件
        </Button>
      </Row>
      <Row>
        <IconButton label="排序">
          <ArrowDownWideNarrow className="i" />
        </IconButton>
        <IconButton label="排序" className="is-hover">
          <ArrowDownWideNarrow className="i" />
        </IconButton>
        <IconButton label="加粗" pressed>
          <Bold className="i" />
        </IconButton>
        <IconButton label="撤销" disabled>
          <Undo2 className="i" />
        </IconButton>
        <button type="button" className="link">
          点击查看
        </button>
        <Button variant="secondary" className="is-focus">
          键盘焦点
        </Button>
      </Row>
    </Cell>
  </>
)

const findPictures = (text: string) =>
  [...text.matchAll(/图\d/g)].map(({ index }) => ({ start: index, end: index + 2, isActive: text[index + 1] === '2' }))

export const Fields = () => (
  <Cell title="输入 Input: 空 / 有值 / 焦点 / 错误 / 停用">
    <Row>
      <TextInput placeholder="请输入项目名称" aria-label="名称" />
      <TextInput defaultValue="换季修护精华" aria-label="名称" />
    </Row>
    <Row>
      <TextInput className="is-focus" defaultValue="换季修护精华" aria-label="名称" />
      <TextInput disabled defaultValue="共享项目" aria-label="名称" />
    </Row>
    <Row top>
      <Field error="请输入正确的手机号">
        <TextInput defaultValue="13800" aria-label="手机号" />
      </Field>
      <SearchField placeholder="搜索..." aria-label="搜索" />
    </Row>
    <TextArea aria-label="反馈内容" placeholder="请描述问题现象、大致操作步骤等…（可粘贴截图）" />
    <ChipTextField label="提示词" value="把图1里的杯子换成图2" findChips={findPictures} onChange={() => {}} />
  </Cell>
)

const RATIOS = [
  { value: '9:16', label: '9:16' },
  { value: '16:9', label: '16:9' },
  { value: '1:1', label: '1:1' },
  { value: '4:3', label: '4:3', disabled: true },
]

export function Choices() {
  const [ratio, setRatio] = useState('9:16')
  const [subtitles, setSubtitles] = useState(true)
  const [order, setOrder] = useState('random')
  const [mode, setMode] = useState('pro')
  return (
    <>
      <Cell title="选择 Select">
        <SelectMenu value={ratio} options={RATIOS} onChange={setRatio} aria-label="画布比例" />
        <SelectMenu value={undefined} options={RATIOS} onChange={setRatio} placeholder="请选择" disabled />
      </Cell>
      <Cell title="勾选 / 单选 / 开关">
        <Row>
          <Checkbox checked={subtitles} onCheckedChange={setSubtitles}>
            显示字幕
          </Checkbox>
          <Checkbox checked="mixed" onCheckedChange={() => {}}>
            全选
          </Checkbox>
          <Checkbox checked={false} onCheckedChange={() => {}}>
            描边
          </Checkbox>
          <Checkbox checked={false} disabled onCheckedChange={() => {}}>
            停用
          </Checkbox>
        </Row>
        <RadioGroup value={order} onValueChange={setOrder} orientation="horizontal" aria-label="混剪方式">
          <RadioGroupItem value="random" label="随机混剪" />
          <RadioGroupItem value="ordered" label="按轨道有序混剪" />
        </RadioGroup>
        <Row>
          <ToggleSwitch checked label="开" onChange={() => {}} />
          <ToggleSwitch checked={false} label="关" onChange={() => {}} />
          <ToggleSwitch checked disabled label="停用" onChange={() => {}} />
        </Row>
      </Cell>
      <Cell title="选项卡片 RadioGroupItem">
        <RadioGroup value={mode} onValueChange={setMode} aria-label="创作方式">
          <RadioGroupItem value="pro" label="专业版" description="分镜精修后进入专业轨道剪辑" />
          <RadioGroupItem value="easy" label="一键混剪成片" description="素材配音一站搞定，快速批量成片" />
        </RadioGroup>
      </Cell>
    </>
  )
}

const RATES = ['30fps', '50fps', '60fps'].map((rate) => ({ value: rate, label: rate }))
const KINDS = ['视频', '音频', '图片', '批量混剪'].map((kind) => ({ value: kind, label: kind }))

export function Numbers() {
  const [volume, setVolume] = useState(50)
  const [rate, setRate] = useState('30fps')
  const [kind, setKind] = useState('视频')
  return (
    <>
      <Cell title="滑杆 / 数值">
        <Row>
          <RangeSlider value={volume} onValueChange={setVolume} aria-label="口播音量" />
          <Stepper value={volume} readOnly aria-label="数值" onStep={(step) => setVolume(volume + step)} />
        </Row>
        <Row>
          <RangeSlider value={30} onValueChange={() => {}} disabled aria-label="停用" />
          <Stepper value="1.05" readOnly disabled aria-label="数值" onStep={() => {}} />
        </Row>
        <Segmented tabs={RATES} value={rate} onChange={setRate} label="帧率" />
      </Cell>
      <Cell title="标签页 Tabs">
        <TabBar tabs={KINDS} value={kind} onChange={setKind} label="类型" />
      </Cell>
    </>
  )
}
