// The page's side of the desktop: browser types only, so that it compiles beside the pages.

/** What the platform gives the bridge layer, before any page script runs. */
export interface PageBridge {
  /** "win32", "darwin" or "linux". */
  readonly system: string
  /** Rejects with "Error invoking remote method '<channel>': " and the error's text form. */
  invoke(channel: string, ...args: unknown[]): Promise<unknown>
  send(channel: string, ...args: unknown[]): void
  on(event: string, callback: (payload: unknown) => void): () => void
  /** The real path of a dropped or picked file, at once, or "". */
  pathForFile(file: File): string
}

/** A page of someone else's inside the application's page: `<embedded-view>` is the element that holds one. */
export interface EmbeddedViewElement extends HTMLElement {
  /** Starts the view; a second call loads another address. */
  open(options: { url: string; partition: string; userAgent?: string }): void
  reload(): void
  /** The address that the view shows now. */
  url(): Promise<string>
  /** Runs a script in the view and answers its result. */
  run(script: string): Promise<unknown>
  /** Shows the live picture and lets the user click in it. The view works unseen before that. */
  reveal(): void
}

/** Events of `<embedded-view>`, each a CustomEvent. */
export interface EmbeddedViewEvents {
  /** Before and after a page change, redirects included, also when the change is intercepted. */
  navigated: { url: string }
  ready: { url: string }
  stopped: { url: string }
  failed: { url: string; code: number; description: string; mainFrame: boolean }
}
