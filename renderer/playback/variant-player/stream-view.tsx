/*
 * Shows one video, from a plain file or an HLS stream, and hands the element with its
 * MediaPlayable to children, which decides where it goes. The playable is made once and attached
 * on mount, so children must place the view in its first render. The source follows sourceUrl in
 * an effect of its own.
 */
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { MediaPlayable } from '../controls/media-playable'
import { useHiddenPage } from '../controls/use-hidden-page'

const HLS_TYPE = 'application/vnd.apple.mpegurl'
/**
 * The ending may be followed by a query or a hash: "/a.M3U8?x=1" matches, "/a.m3u8x" doesn't.
 */
const IS_STREAM = /\.m3u8(?:[?#]|$)/i

export interface StreamViewProps {
  root: RefObject<HTMLElement | null>
  sourceUrl?: string
  poster?: string
  busy?: boolean
  children: (playable: MediaPlayable, view: ReactNode) => ReactNode
}

/** Browsers that can't play streams by themselves get a player for them, loaded when the first one needs it. */
async function playByLibrary(video: HTMLVideoElement, url: string, signal: AbortSignal): Promise<void> {
  const { default: Hls } = await import('hls.js')
  // The address may have changed while the library was loading; a stream attached now would take
  // over an element that already serves another source.
  if (signal.aborted || !Hls.isSupported()) return
  const stream = new Hls({ enableWorker: true })
  stream.loadSource(url)
  stream.attachMedia(video)
  stream.on(Hls.Events.ERROR, (_event, { fatal }) => {
    if (!fatal) return
    video.pause()
    video.currentTime = 0
  })
  signal.addEventListener('abort', () => stream.destroy())
}

export function StreamView({ root, sourceUrl, poster, busy, children }: StreamViewProps) {
  const video = useRef<HTMLVideoElement>(null)
  const [playable] = useState(() => new MediaPlayable())
  useEffect(() => (video.current ? playable.attach(video.current) : undefined), [playable])
  useEffect(() => {
    const element = video.current
    if (!element || !sourceUrl) return
    const use = new AbortController()
    if (element.canPlayType(HLS_TYPE) || !IS_STREAM.test(sourceUrl)) element.src = sourceUrl
    else void playByLibrary(element, sourceUrl, use.signal)
    return () => {
      use.abort()
      // Taking the attribute away doesn't unload the media by itself; load() resets the element
      // and lets go of the old file.
      element.removeAttribute('src')
      element.load()
    }
  }, [sourceUrl])
  useEffect(() => {
    if (busy) playable.pause()
  }, [playable, busy])
  useHiddenPage(root, () => playable.pause())
  return children(
    playable,
    // biome-ignore lint/a11y/useMediaCaption: films carry their texts in the picture
    <video ref={video} data-testid="mix-preview-video" playsInline preload="metadata" poster={poster} />,
  )
}
