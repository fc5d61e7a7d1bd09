import type { RewriteDialogsProps } from '../mounts'

export function RewriteDialogs(_props: RewriteDialogsProps) {
  return null
}
