import type { CloudImportProps } from '../mounts'

export function CloudImport(_props: CloudImportProps) {
  return null
}
