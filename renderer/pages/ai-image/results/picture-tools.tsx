import type { LucideIcon } from 'lucide-react'
import { IconButton } from '../../../ui/kit/button'

export interface PictureTool {
  label: string
  Icon: LucideIcon
  disabled?: boolean
  onClick: () => void
}

/** Lies in the corner of the picture beside it. */
export const PictureTools = ({ tools }: { tools: readonly PictureTool[] }) => (
  <span className="picture-tools">
    {tools.map(({ label, Icon, disabled, onClick }) => (
      <IconButton key={label} label={label} disabled={disabled} onClick={onClick}>
        <Icon className="i i-14" />
      </IconButton>
    ))}
  </span>
)
