import type { KeyboardEvent } from 'react'

/** Whether a key presses the element that listens, as it would a button, and not a control inside it. */
export const isPress = ({ target, currentTarget, key }: KeyboardEvent): boolean =>
  target === currentTarget && (key === 'Enter' || key === ' ')
