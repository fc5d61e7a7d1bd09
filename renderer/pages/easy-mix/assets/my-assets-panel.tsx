import type { MyAssetsPanelProps } from '../mounts'

export function MyAssetsPanel(_props: MyAssetsPanelProps) {
  return null
}
