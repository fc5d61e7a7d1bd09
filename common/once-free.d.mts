/**
 * Windows refuses to move or remove a file for as long as another program, such as a virus scanner, looks at it, or at
 * the one in its way. So the change is tried again for a second.
 */
export function onceFree<T>(change: () => T | Promise<T>): Promise<T>
