import { Check, CircleX } from 'lucide-react'
import { type CSSProperties, type ReactNode, useState } from 'react'
import picture from '../account/login/login_bg.jpg'
import { InspireVideoCover } from '../playback/video-cover/video-cover'
import { Button } from '../ui/kit/button'
import { ToggleSwitch } from '../ui/kit/choices'
import { Field } from '../ui/kit/field'
import { Modal, ModalFooter } from '../ui/kit/modal'
import { ProgressBar } from '../ui/kit/states'
import { TextArea } from '../ui/kit/text-fields'
import { AiLoadingOverlay } from '../ui/progress/ai-loading-overlay'
import { PlaybackLoadingOverlay } from '../ui/progress/playback-loading-overlay'

export function Overlays() {
  const [dialog, setDialog] = useState<'light' | 'dark' | null>(null)
  return (
    <div className="gallery__stages">
      <div className="gallery__stage">
        <Button variant="secondary" onClick={() => setDialog('light')}>
          弹窗
        </Button>
        <Button variant="secondary" onClick={() => setDialog('dark')}>
          深色弹窗
        </Button>
        <Modal
          open={dialog !== null}
          title="删除分镜"
          width="376px"
          appearance={dialog ?? 'light'}
          onClose={() => setDialog(null)}
          footer={
            <ModalFooter appearance={dialog ?? 'light'} onCancel={() => setDialog(null)} confirmLabel="确认删除" />
          }
        >
          确定删除「分镜3」吗？
        </Modal>
      </div>
      <div className="gallery__stage">
        <AiLoadingOverlay open uniform={false} progress={64} label="" onCancel={() => {}} onBackground={() => {}} />
      </div>
      <div className="gallery__stage">
        <PlaybackLoadingOverlay open percent={64} appearance="light" message="合成中，请稍后" />
      </div>
      <div className="gallery__stage">
        <PlaybackLoadingOverlay open percent={42} />
      </div>
      <div className="gallery__stage is-paper">
        <table className="table">
          <thead>
            <tr>
              {['序号', '账号', '手机号', '禁用状态', '操作'].map((title) => (
                <th key={title}>{title}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            <tr>
              <td>1</td>
              <td>
                林小满 <span className="tag tag--run">我</span>
              </td>
              <td className="num">138****0921</td>
              <td>—</td>
              <td>
                <button type="button" className="link">
                  换绑
                </button>
              </td>
            </tr>
            <tr>
              <td>2</td>
              <td>周禾</td>
              <td className="num">159****3310</td>
              <td>
                <ToggleSwitch checked={false} label="禁用" onChange={() => {}} />
              </td>
              <td>
                <button type="button" className="link">
                  移出
                </button>
              </td>
            </tr>
          </tbody>
        </table>
      </div>
    </div>
  )
}

const shot = (across: number, down: number): CSSProperties => ({
  backgroundImage: `url(${picture})`,
  backgroundSize: '1100%',
  backgroundPosition: `${across}% ${down}%`,
})

const WorkCard = ({ title, selected, style, children }: WorkCardProps) => (
  <article className={selected ? 'home-work-card is-selected' : 'home-work-card'}>
    <div className="home-work-card__thumb" style={style}>
      {children}
    </div>
    <p className="home-work-card__title">{title}</p>
  </article>
)

interface WorkCardProps {
  title: string
  selected?: boolean
  style?: CSSProperties
  children?: ReactNode
}

export const Cards = () => (
  <div className="gallery__cards">
    <WorkCard title="常态" style={shot(11, 36)}>
      <span className="tag tag--film corner corner--br">0:06</span>
    </WorkCard>
    <WorkCard title="选中" selected style={shot(40, 15)}>
      <span className="tag tag--film corner corner--br">0:06</span>
    </WorkCard>
    <WorkCard title="文件夹">
      <div className="deck">
        {[0, 1, -1].map((side, depth) => (
          <i
            key={side}
            style={{ '--stack-depth': depth, '--stack-side': side, ...shot(20 * depth, 30) } as CSSProperties}
          />
        ))}
      </div>
      <span className="tag tag--film corner corner--br">6</span>
    </WorkCard>
    <WorkCard title="已使用" style={shot(30, 50)}>
      <span className="tag tag--used corner corner--tl">
        <Check className="i" />
        已添加
      </span>
    </WorkCard>
    <WorkCard title="上传中" style={{ display: 'grid', alignContent: 'end', padding: 10, gap: 6 }}>
      <span className="num">64%</span>
      <ProgressBar percent={64} label="上传" />
    </WorkCard>
    <WorkCard title="被拒绝" style={{ display: 'grid', placeContent: 'center', background: 'var(--ui-bad-fill)' }}>
      <span className="tag tag--bad">
        <CircleX className="i i-14" />
        审核不通过
      </span>
    </WorkCard>
    <InspireVideoCover mediaUrl="" sideLabel="裂变" sideAlwaysVisible onSideClick={() => {}} />
    <Field label="商品说明" required note="上传商品图后自动识别生成，也可自行补充">
      <TextArea defaultValue="早晚各两滴，按到发热再停" />
    </Field>
  </div>
)
