import type { AssistantPaneProps } from '../mounts'

export function AssistantPane(_props: AssistantPaneProps) {
  return null
}
