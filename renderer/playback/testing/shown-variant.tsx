// For tests: the variant player by itself, filling the window, and what it shows and sounds like at any time.
import type { PreviewVariant, VariantTextClip } from '../../../common/records/variant'
import { withEmojiPictures } from '../../model/text/emoji-pictures'
import { layoutText } from '../../model/variants/text-layout'
import { mount } from '../../testing/mount'
import { preloadBundledFonts } from '../../ui/theme/load-fonts'
import { VariantPlayer, type VariantSeekRequest } from '../variant-player/variant-player'

const node = { cornerRadius: 0 }
const shown = mount(null)
let current: PreviewVariant | undefined
let requestId = 0

function draw(aspectRatio: number, seekRequest?: VariantSeekRequest) {
  shown.draw(
    <div style={{ position: 'fixed', inset: 0 }}>
      <VariantPlayer
        {...{ node, seekRequest }}
        sy={1}
        mode="composition"
        variant={current}
        contentAspectRatio={aspectRatio}
        fillContainer
        chrome="minimal"
      />
    </div>,
  )
}

const nextPicture = () => new Promise(requestAnimationFrame)
const root = () => document.querySelector<HTMLElement>('.variant-player')
const isStill = () =>
  root()?.dataset.decoderStatus === 'ready' &&
  [...document.querySelectorAll('video')].every(({ src, seeking, readyState }) => !src || (!seeking && readyState >= 2))

/** Of each file, when it began and ended to be heard, in seconds of the film. */
export type HeardSounds = Record<string, [number, number]>

/** Less than a third of its loudness counts as silence, as for the film. */
function heardSounds(moments: { name: string; at: number; volume: number }[]): HeardSounds {
  const heard: HeardSounds = {}
  for (const { name, at, volume } of moments) {
    const loudest = Math.max(...moments.filter((moment) => moment.name === name).map((moment) => moment.volume))
    if (volume > loudest / 3) heard[name] = [heard[name]?.[0] ?? at, at]
  }
  return heard
}

const playerPage = {
  /** Measures texts as the application does before it makes variants. */
  async layOut(clips: readonly VariantTextClip[]): Promise<VariantTextClip[]> {
    await preloadBundledFonts()
    return clips.map((clip) => {
      const { id, timelineStart, timelineDuration, text, style } = clip
      if (style.easyMixSubtitle) return clip
      const layout = layoutText(text, { ...style, keywords: clip.keywords }, clip.keywordPaint)
      return withEmojiPictures({ ...layout, id, timelineStart, timelineDuration })
    })
  },
  open(variant: PreviewVariant, aspectRatio: number) {
    current = variant
    draw(aspectRatio)
  },
  /** Resolves when the picture of this time is drawn. */
  async showAt(seconds: number, aspectRatio: number) {
    draw(aspectRatio, { requestId: ++requestId, seconds, play: false })
    for (let still = 0; still < 3; still = isStill() ? still + 1 : 0) await nextPicture()
  },
  /** Plays to the end. */
  async listen(aspectRatio: number): Promise<HeardSounds> {
    const moments: { name: string; at: number; volume: number }[] = []
    const places = new Map<HTMLMediaElement, number>()
    const begin = performance.now()
    let started = 0
    draw(aspectRatio, { requestId: ++requestId, seconds: 0, play: true })
    for (;;) {
      await nextPicture()
      if (started && root()?.dataset.previewPlaying !== 'true') return heardSounds(moments)
      if (performance.now() - begin > 30_000) throw new Error('The film does not end')
      for (const element of document.querySelectorAll<HTMLMediaElement>('audio, video')) {
        const { src, currentTime, paused, volume, muted } = element
        // An element begins to sound some time after it was started.
        const isMoving = !paused && currentTime > (places.get(element) ?? currentTime)
        places.set(element, currentTime)
        if (!isMoving) continue
        started ||= performance.now()
        const at = (performance.now() - started) / 1000
        if (!muted) moments.push({ name: src.split('/').pop() ?? '', at, volume })
      }
    }
  },
}

declare global {
  interface Window {
    playerPage: typeof playerPage
  }
}
window.playerPage = playerPage
