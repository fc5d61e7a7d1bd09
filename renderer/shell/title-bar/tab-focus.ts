// Each page has a title bar of its own, so the tab that was pressed is gone with its page.
let chosenByKey = false

export const noteTabChoice = (byKey: boolean): void => {
  chosenByKey = byKey
}

/** For when another page has come on screen: the focus is on its tab, if that was chosen by keyboard. */
export function focusChosenTab(): void {
  if (!chosenByKey) return
  chosenByKey = false
  const current = document.querySelectorAll<HTMLElement>('.page-tabs [aria-current]')
  for (const tab of current) if (tab.checkVisibility()) tab.focus()
}
