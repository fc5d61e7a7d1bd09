import { Pause, Play } from 'lucide-react'
import type { ReactElement } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import { cardPress } from '../card-press'

/** The first two characters; of wide ones, such as emoji, one. */
export function avatarInitials(name: string): string {
  const [first = '?', second = ''] = [...name.trim()]
  const both = first + second
  return both.length > 2 ? first : both
}

export const voiceAvatarColor = (voiceId: number): string => `hsl(${(voiceId * 47) % 360}, 42%, 38%)`

interface VoiceCardProps {
  name: string
  meta: string
  color: string
  isSelected: boolean
  isPlaying: boolean
  onSelect: () => void
  onListen: () => void
  /** Its button opens the speed of this voice. */
  speed: ReactElement
  testId: string
}

export function VoiceCard(props: VoiceCardProps) {
  const { name, meta, color, isSelected, isPlaying, onSelect, onListen, speed, testId } = props
  const Glyph = isPlaying ? Pause : Play
  return (
    <div
      {...cardPress(onSelect, isSelected)}
      className={classNames('read-voice', isSelected && 'is-selected')}
      data-testid={testId}
    >
      <button
        type="button"
        className={classNames('read-voice__avatar', (isSelected || isPlaying) && 'has-glyph')}
        style={{ background: color }}
        aria-label={name}
        onClick={onListen}
      >
        {isSelected || isPlaying ? <Glyph className="i i-14 i-fill" /> : avatarInitials(name)}
      </button>
      <b className="cut" title={name}>
        {name}
      </b>
      <small className="cut" title={meta}>
        {meta}
      </small>
      {speed}
    </div>
  )
}
