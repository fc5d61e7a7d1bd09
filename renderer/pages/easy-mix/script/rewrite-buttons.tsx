import type { RewriteButtonsProps } from '../mounts'

export function RewriteButtons(_props: RewriteButtonsProps) {
  return null
}
