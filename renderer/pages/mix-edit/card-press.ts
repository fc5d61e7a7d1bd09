import type { KeyboardEvent, MouseEvent } from 'react'
import { isPress } from '../../ui/kit/is-press'

/** Makes a card that holds buttons of its own a button as a whole. */
export const cardPress = (onPress: () => void, isPressed?: boolean) => ({
  role: 'button',
  tabIndex: 0,
  'aria-pressed': isPressed,
  onClick(event: MouseEvent<HTMLElement>) {
    const target = event.target as Element
    // What opens from a card lies elsewhere on the page, but its clicks come by here.
    if (event.currentTarget.contains(target) && !target.closest('button')) onPress()
  },
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (!isPress(event)) return
    event.preventDefault()
    onPress()
  },
})
