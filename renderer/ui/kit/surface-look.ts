// The surface is that of the page on show, so a hidden page names itself.
const DARK_SURFACES = '.app-surface--mix-edit, .mix-edit-page, .ui-modal--dark, .ui-dark'

/** What is drawn through a portal lies outside its surface and takes the dark look along with this class. */
export function portalLook(origin: Element | null | undefined): string | undefined {
  return origin?.closest(DARK_SURFACES) ? 'ui-dark' : undefined
}
