import { CloudMaterialsPanel, type CloudMaterialsPanelProps } from './materials/cloud-materials-panel'

export interface ResourcePanelProps extends CloudMaterialsPanelProps {
  kind: 'materials'
}

/** What the materials tab shows, by the kind of the library. */
export const ResourcePanel = ({ kind: _kind, ...props }: ResourcePanelProps) => <CloudMaterialsPanel {...props} />
