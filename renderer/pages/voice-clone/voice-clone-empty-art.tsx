import './voice-clone-empty-art.css'

const BARS = [6, 12, 8, 16, 10, 14, 7, 12, 6]
const BAR_STEP = 8
const PHONES =
  'M14 44v-6a24 24 0 0 1 48 0v6M14 44h5a4 4 0 0 1 4 4v11a4 4 0 0 1-4 4h-1a8 8 0 0 1-8-8v-3a8 8 0 0 1 4-8zM62 44h-5a4 4 0 0 0-4 4v11a4 4 0 0 0 4 4h1a8 8 0 0 0 8-8v-3a8 8 0 0 0-4-8zM32 42v8M38 37v18M44 42v8'

/** Headphones under a few bars of sound. */
export function VoiceCloneEmptyArt() {
  return (
    <div className="voice-art">
      <svg aria-hidden="true" className="voice-art__bars" viewBox="0 0 67 16">
        <path
          d={BARS.map((height, index) => `M${index * BAR_STEP + 1.5} ${8 - height / 2 + 1.5}v${height - 3}`).join('')}
        />
      </svg>
      <svg aria-hidden="true" className="voice-art__phones" viewBox="0 0 76 76">
        <path d={PHONES} />
      </svg>
    </div>
  )
}
