/** What each way in needs of the page. */
export interface LoginActions {
  busy: boolean
  mayLogIn: () => boolean
  logIn: (request: () => Promise<void>, describe?: (failure: string) => string) => Promise<boolean>
}
