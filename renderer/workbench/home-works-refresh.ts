/** Tells the home page's works list that a task was made or opened. */
export const requestHomeWorksRefresh = () => void window.dispatchEvent(new Event('lumivast:home-works-refresh'))
