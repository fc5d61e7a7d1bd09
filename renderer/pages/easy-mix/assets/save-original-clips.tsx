import type { SaveOriginalClipsProps } from '../mounts'

export function SaveOriginalClips(_props: SaveOriginalClipsProps) {
  return null
}
