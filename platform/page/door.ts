import type { FilePaths } from './file-paths'

/** What the main side reaches, and no other script of the page. */
export interface Door {
  files(batch: number): File[] | undefined
  pickFiles(accept: string, multiple: boolean): Promise<string[]>
  clipboardImage(): Promise<string | undefined>
}

/** Whoever knows the event's name gets the functions put into its detail. */
export function openDoor(event: string, paths: FilePaths) {
  const door: Door = {
    files: paths.batch,
    pickFiles: (accept, multiple) => pickFiles(paths, accept, multiple),
    clipboardImage,
  }
  addEventListener(event, (asked) => {
    Object.assign((asked as CustomEvent<object>).detail, door)
  })
}

/** The browser's own dialog. Its choice never reaches the page's listeners. */
function pickFiles(paths: FilePaths, accept: string, multiple: boolean): Promise<string[]> {
  return new Promise((resolve, reject) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple })
    input.onchange = async () => {
      const files = [...(input.files ?? [])]
      await paths.learn(files)
      const found = files.map(paths.pathForFile)
      if (found.every(Boolean)) resolve(found)
      else reject(new Error('The system did not name the chosen files'))
    }
    input.oncancel = () => resolve([])
    input.click()
  })
}

async function clipboardImage(): Promise<string | undefined> {
  for (const item of await navigator.clipboard.read())
    if (item.types.includes('image/png')) return toBase64(await item.getType('image/png'))
}

function toBase64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
