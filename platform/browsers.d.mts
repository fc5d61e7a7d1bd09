/** The installed Chromium-family browser; `QUORIX_BROWSER` names another one. */
export function findBrowser(): string | undefined
