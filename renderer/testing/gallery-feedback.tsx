import { Download, FolderInput, PencilLine, Trash2 } from 'lucide-react'
import { Button } from '../ui/kit/button'
import { Menu, MenuItem, MenuSeparator, SubMenu } from '../ui/kit/menu'
import { Popover } from '../ui/kit/popover'
import { EmptyState, ErrorState, ProgressBar } from '../ui/kit/states'
import { useToast } from '../ui/toast/toast'
import { Cell, Row } from './gallery-layout'

const nothing = () => {}

export const Menus = () => (
  <Cell title="菜单 Menu / 气泡 Popover">
    <Row>
      <Menu trigger={<Button variant="secondary">更多操作</Button>} label="更多操作">
        <MenuItem icon={<PencilLine className="i" />} onSelect={nothing}>
          重命名
        </MenuItem>
        <MenuItem icon={<FolderInput className="i" />} onSelect={nothing}>
          移动到
        </MenuItem>
        <MenuItem icon={<Download className="i" />} disabled onSelect={nothing}>
          下载
        </MenuItem>
        <SubMenu label="排序">
          <MenuItem selected onSelect={nothing}>
            导入时间
          </MenuItem>
          <MenuItem selected={false} onSelect={nothing}>
            名称
          </MenuItem>
        </SubMenu>
        <MenuItem shortcut="Ctrl C" onSelect={nothing}>
          复制
        </MenuItem>
        <MenuSeparator />
        <MenuItem danger icon={<Trash2 className="i" />} onSelect={nothing}>
          删除
        </MenuItem>
      </Menu>
      <Popover trigger={<Button variant="ghost">预览说明</Button>} label="预览说明">
        <p className="gallery__note">批量预览按当前分镜随机组合，导出前可逐条查看。</p>
      </Popover>
    </Row>
  </Cell>
)

const TOASTS = ['已加入「瓶身特写_晨光」', '上传失败：文件超过 2GB', '请先勾选混剪的视频', '网络波动，请稍后再试']

export function Messages() {
  const { toast } = useToast()
  return (
    <Cell title="提示 Tip / 提示条 Toast">
      <Row>
        <Button variant="secondary" data-instant-tip="在播放头处分割（Ctrl K）" data-instant-tip-side="top">
          悬停看提示
        </Button>
      </Row>
      <Row>
        {TOASTS.map((text) => (
          <Button key={text} variant="ghost" size="sm" onClick={() => toast(text)}>
            {text}
          </Button>
        ))}
      </Row>
    </Cell>
  )
}

const Skeleton = () => (
  <div className="gallery__skeleton">
    <div className="skel" style={{ height: 112 }} />
    <div className="skel" style={{ height: 10 }} />
    <div className="skel" style={{ height: 10, width: '60%' }} />
  </div>
)

export const States = () => (
  <>
    <Cell title="进度 / 状态标签">
      <ProgressBar percent={62} label="上传" />
      <ProgressBar percent={38} label="上传" failed />
      <Row>
        <span className="tag tag--run">进行中</span>
        <span className="tag tag--ok">成功</span>
        <span className="tag tag--bad">失败</span>
        <span className="tag">已取消</span>
      </Row>
    </Cell>
    <Cell title="加载 Skeleton">
      <Row>
        <Skeleton />
        <Skeleton />
      </Row>
    </Cell>
    <Cell title="空 Empty">
      <EmptyState title="暂无作品哦～" hint="粘贴一个链接就能开始" />
    </Cell>
    <Cell title="出错 Error">
      <ErrorState message="网络波动，请稍后再试" onRetry={nothing} />
    </Cell>
  </>
)
