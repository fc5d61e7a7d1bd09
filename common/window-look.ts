/** Height of the title bar that the page draws; the system's caption buttons lie in it. */
export const TITLE_BAR_HEIGHT = 38
