export const VIDEO_FILE_EXTENSIONS = ['mp4', 'mov', 'avi', 'mkv', 'webm', 'flv', 'm4v', 'mpg', 'mpeg']

const withoutLeadingDot = (extension: string) => extension.replace(/^\./, '')

/** Where the ending begins: the last dot, unless it is the first or the last character. */
function endingAt(name: string): number {
  const dot = name.lastIndexOf('.')
  return dot > 0 && dot < name.length - 1 ? dot : -1
}

export function fileExtension(name: string): string {
  const trimmed = name.trim()
  const dot = endingAt(trimmed)
  return dot < 0 ? '' : trimmed.slice(dot + 1)
}

export function stripExtension(name: string, extension?: string): string {
  const trimmed = name.trim()
  const ending = `.${withoutLeadingDot(extension || fileExtension(trimmed))}`
  if (ending.length > 1 && trimmed.length > ending.length && trimmed.toLowerCase().endsWith(ending.toLowerCase()))
    return trimmed.slice(0, -ending.length)
  const dot = endingAt(trimmed)
  return dot < 0 ? trimmed : trimmed.slice(0, dot)
}

export function baseNameForRename(base: string, extension: string): string {
  const ending = withoutLeadingDot(extension)
  return stripExtension(ending ? `${base.trim()}.${ending}` : base, ending)
}

export function joinFileName(base: string, extension: string): string {
  const name = base.trim()
  const ending = withoutLeadingDot(extension.trim())
  return name && ending ? `${name}.${ending}` : name
}

export function displayFileName(name: string | null | undefined, isFolder: boolean): string {
  return isFolder ? (name ?? '') : stripExtension(name ?? '')
}

export function stripVideoExtension(name: string): string {
  const isVideo = VIDEO_FILE_EXTENSIONS.includes(fileExtension(name).toLowerCase())
  return isVideo ? stripExtension(name) : name.trim()
}
