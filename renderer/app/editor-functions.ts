/** What an open timeline editor lets the header bar above it do. */
export interface EditorCommands {
  openExport: () => void
  openShortcuts: () => void
  commitTitle: (title: string) => void
}

export class EditorFunctions {
  #byTab = new Map<string, Partial<EditorCommands>>()

  register(tabKey: string, commands: Partial<EditorCommands>) {
    this.#byTab.set(tabKey, { ...this.#byTab.get(tabKey), ...commands })
  }
  of(tabKey: string): Partial<EditorCommands> {
    return this.#byTab.get(tabKey) ?? {}
  }
  forget(tabKey: string) {
    this.#byTab.delete(tabKey)
  }
}
