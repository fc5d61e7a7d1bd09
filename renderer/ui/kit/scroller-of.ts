/**
 * The box that scrolls an element. Asked of the element itself: where both are drawn for the first time, a reference to
 * the outer one is still empty when a virtual list looks for its box, and the list would stay empty.
 */
export const scrollerOf = (element: HTMLElement | null): HTMLElement | null =>
  element?.closest<HTMLElement>('.scroll') ?? null
