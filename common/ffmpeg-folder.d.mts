/** Where FFmpeg lies in resources/ffmpeg. Macs and Windows machines of any kind share the folder of the common one. */
export function ffmpegFolder(machine: { platform: string; arch: string }): string
