/** For keys and pastes that the page itself takes: neither a text field nor a dialog above the page is meant. */
export function isMeantForPage({ target, defaultPrevented }: Event): boolean {
  const isField =
    target instanceof Element && target.closest('input, textarea, [contenteditable]:not([contenteditable="false"])')
  const isShown = (dialog: Element) => dialog.checkVisibility({ visibilityProperty: true })
  return !defaultPrevented && !isField && ![...document.querySelectorAll('[aria-modal="true"]')].some(isShown)
}
