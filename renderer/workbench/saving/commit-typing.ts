/**
 * Many fields hand over what was typed only when they are left. Leaves the one in use, and comes back to it when the
 * page has heard of the text.
 */
export async function commitTyping(): Promise<void> {
  const { activeElement: field } = document
  if (!(field instanceof HTMLElement) || !field.matches('input, textarea, [contenteditable]')) return
  field.blur()
  await new Promise((resolve) => setTimeout(resolve))
  if (field.isConnected && document.activeElement === document.body) field.focus({ preventScroll: true })
}
