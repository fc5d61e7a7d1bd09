import path from 'node:path'

const TYPES: Record<string, [format: number, mime: string]> = {
  mp4: [10, 'video/mp4'],
  mov: [11, 'video/quicktime'],
  avi: [12, 'video/x-msvideo'],
  mkv: [13, 'video/x-matroska'],
  webm: [14, 'video/webm'],
  flv: [15, 'video/x-flv'],
  m4v: [16, 'video/x-m4v'],
  jpg: [20, 'image/jpeg'],
  jpeg: [21, 'image/jpeg'],
  png: [22, 'image/png'],
  gif: [23, 'image/gif'],
  webp: [24, 'image/webp'],
  bmp: [25, 'image/bmp'],
  mp3: [30, 'audio/mpeg'],
  wav: [31, 'audio/wav'],
  aac: [32, 'audio/aac'],
  flac: [33, 'audio/flac'],
  ogg: [34, 'audio/ogg'],
  m4a: [35, 'audio/mp4'],
  wma: [36, 'audio/x-ms-wma'],
}

export const extensionOf = (name: string) => path.extname(name).slice(1).toLowerCase()
/** 10..19 video, 20..29 image, 30..39 audio, 0 anything else. */
export const fileFormat = (name: string) => TYPES[extensionOf(name)]?.[0] ?? 0
export const mimeType = (name: string) => TYPES[extensionOf(name)]?.[1] ?? 'application/octet-stream'

type MediaKind = 'video' | 'image' | 'audio'
export const mediaKind = (format: number): MediaKind | undefined =>
  (['video', 'image', 'audio'] as const)[Math.floor(format / 10) - 1]
