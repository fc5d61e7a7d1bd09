/** What the main side writes in front of the injected script. It travels over the debugging pipe only, never in a file. */
export interface PageSettings {
  /** Only the top-level page of this origin gets the platform. */
  origin: string
  /** Address of the message socket; whoever knows it may call the main process. */
  socket: string
  /** Name of the event by which the main side reaches functions that pages must not see. */
  door: string
  system: string
  /** Leaves the browser's own shortcuts and menu to whoever develops. */
  developing: boolean
}
