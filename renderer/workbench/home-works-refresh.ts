export const HOME_WORKS_REFRESH_EVENT = 'lumivast:home-works-refresh'

/** Tells the home page's works list that a task was made or opened. */
export const requestHomeWorksRefresh = () => void window.dispatchEvent(new Event(HOME_WORKS_REFRESH_EVENT))
