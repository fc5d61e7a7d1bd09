const NUMBERED_IMAGE = /%\d*d.*\.(?:png|jpe?g|webp|bmp|gif|tiff?)$/i

/** Names a file to read. FFmpeg would take an image such as "sale%20days.png" for a numbered series. */
export const mediaInput = (filePath: string): string[] => [
  ...(NUMBERED_IMAGE.test(filePath) ? ['-f', 'image2', '-pattern_type', 'none'] : []),
  ...['-i', filePath],
]
