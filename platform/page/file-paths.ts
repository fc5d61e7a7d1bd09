import type { PageBridge } from '../page-bridge'

// The main side can name the file behind a File object, but only by and by, while pages want the path at once. Events that
// bring files of the system therefore wait about two milliseconds, until their paths are known, and are then sent on.

export interface FilePaths {
  pathForFile(file: File): string
  /** Resolves when the paths are known. */
  learn(files: File[]): Promise<void>
  /** Files that the main side is asked about. */
  batch(id: number): File[] | undefined
}

export function createFilePaths(invoke: PageBridge['invoke']): FilePaths {
  const paths = new WeakMap<File, string>()
  const batches = new Map<number, File[]>()
  let last = 0
  return {
    pathForFile: (file) => paths.get(file) ?? '',
    batch: (id) => batches.get(id),
    async learn(files) {
      const unknown = files.filter((file) => !paths.has(file))
      if (!unknown.length) return
      const id = ++last
      batches.set(id, unknown)
      try {
        const found = (await invoke('platform:file-paths', id)) as string[]
        unknown.forEach((file, index) => void paths.set(file, found[index] ?? ''))
      } catch (error) {
        reportError(error)
      } finally {
        batches.delete(id)
      }
    },
  }
}

/** What a drag or the clipboard brings, to be sent on once the event that brought it has ended. */
function copyData(data: DataTransfer | null, files: File[]): DataTransfer {
  const copy = new DataTransfer()
  for (const file of files) copy.items.add(file)
  for (const type of data?.types ?? []) if (type !== 'Files') copy.setData(type, data?.getData(type) ?? '')
  return copy
}

/** Holds dropped, pasted and chosen files back until their paths are known. */
export function nameIncomingFiles({ learn }: FilePaths) {
  const sentOn = new WeakSet<Event>()
  const sendOn = (target: EventTarget, event: Event) => {
    sentOn.add(event)
    target.dispatchEvent(event)
  }

  const holdDrop = (event: DragEvent) => {
    const files = [...(event.dataTransfer?.files ?? [])]
    const target = event.composedPath()[0]
    if (sentOn.has(event) || !files.length || !target) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const { clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey, metaKey } = event
    // Readable only now. A card that is dragged by its picture brings a file beside its own data.
    const dataTransfer = copyData(event.dataTransfer, files)
    const place = { clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey, metaKey }
    void learn(files).then(() => {
      const options = { ...place, dataTransfer, bubbles: true, cancelable: true, composed: true }
      sendOn(target, new DragEvent('drop', options))
    })
  }
  const holdPaste = (event: ClipboardEvent) => {
    const files = [...(event.clipboardData?.files ?? [])]
    const [target] = event.composedPath()
    // Text fields take what they can use of it by themselves, which an event sent on would not make them do.
    const isTextField =
      target instanceof Element && target.matches('input, textarea, [contenteditable], [contenteditable] *')
    if (sentOn.has(event) || !files.length || !target || isTextField) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const clipboardData = copyData(event.clipboardData, files)
    const options = { clipboardData, bubbles: true, cancelable: true, composed: true }
    void learn(files).then(() => sendOn(target, new ClipboardEvent('paste', options)))
  }
  const holdChoice = (event: Event) => {
    const input = event.target
    if (sentOn.has(event) || !(input instanceof HTMLInputElement) || input.type !== 'file' || !input.files?.length)
      return
    event.stopImmediatePropagation()
    void learn([...input.files]).then(() => sendOn(input, new Event(event.type, { bubbles: true })))
  }
  addEventListener('drop', holdDrop, true)
  addEventListener('paste', holdPaste, true)
  addEventListener('input', holdChoice, true)
  addEventListener('change', holdChoice, true)
}

/** A file dropped where nothing takes it would replace the page. */
export function refuseStrayFiles() {
  const bringsFiles = (event: DragEvent) => event.dataTransfer?.types.includes('Files')
  addEventListener('dragover', (event) => {
    if (event.defaultPrevented || !event.dataTransfer || !bringsFiles(event)) return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'none'
  })
  addEventListener('drop', (event) => {
    if (bringsFiles(event)) event.preventDefault()
  })
}
