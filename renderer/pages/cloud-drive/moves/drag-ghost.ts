import { translate } from '../../../i18n/translate'
import './drag-ghost.css'
import type { MoveDrag } from '../changes/drop-plan'

/** A small chip in place of the browser's picture of the whole card, which would hide where it goes. */
export function setDragGhost(data: DataTransfer, { entries, name }: MoveDrag): void {
  const count = entries.filter(({ twin }) => !twin).length
  const ghost = document.createElement('span')
  ghost.className = 'drive-ghost'
  ghost.textContent = count > 1 ? translate('recycleBin.selectedCount', { count }) : name
  document.body.append(ghost)
  data.setDragImage(ghost, -12, -8)
  // It is photographed right after this event.
  setTimeout(() => ghost.remove())
}
