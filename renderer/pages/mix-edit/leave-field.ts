import type { PointerEvent } from 'react'

/**
 * A press may select another clip before the browser takes the focus from the field in use. What was typed there would then
 * be lost or reach that clip, so the field is left first.
 */
export function leaveField({ target }: PointerEvent): void {
  const { activeElement: field } = document
  if (field instanceof HTMLElement && field.matches('input, textarea') && field !== target) field.blur()
}
