import type { EasyMixPreviewPaneProps } from '../mounts'

export function EasyMixPreviewPane(_props: EasyMixPreviewPaneProps) {
  return null
}
