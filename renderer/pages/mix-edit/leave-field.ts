import type { MouseEvent, PointerEvent } from 'react'

const PRESSED = 'button, [role=button], [role=separator], [type=range], [type=checkbox], [type=radio]'

/**
 * A press may select another clip before the browser takes the focus from the field in use. What was typed there would then
 * be lost or reach that clip, so the field is left first.
 */
export function leaveField({ target }: PointerEvent): void {
  const { activeElement: field } = document
  if (field instanceof HTMLElement && field.matches('input, textarea') && field !== target) field.blur()
}

/**
 * What was clicked leaves the keys to the timeline: Home must not mute the clip whose volume was changed. What the Tab key
 * reached keeps them, and so do texts.
 */
export function leaveKeys({ detail, currentTarget }: MouseEvent): void {
  const { activeElement: pressed } = document
  if (detail > 0 && pressed instanceof HTMLElement && pressed.matches(PRESSED) && currentTarget.contains(pressed))
    pressed.blur()
}
