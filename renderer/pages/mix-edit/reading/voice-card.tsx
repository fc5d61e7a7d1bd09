import { Pause, Play } from 'lucide-react'
import type { KeyboardEvent, MouseEvent, ReactElement } from 'react'
import { classNames } from '../../../ui/kit/class-names'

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
  const select = (event: MouseEvent) => {
    // What opens from the speed button lies elsewhere on the page, but its clicks come by here.
    const isOwn = event.currentTarget.contains(event.target as Node)
    if (isOwn && !(event.target as Element).closest('button')) onSelect()
  }
  const selectByKey = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
    event.preventDefault()
    onSelect()
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: holds buttons of its own
    <div
      role="button"
      tabIndex={0}
      aria-pressed={isSelected}
      className={classNames('read-voice', isSelected && 'is-selected')}
      data-testid={testId}
      onClick={select}
      onKeyDown={selectByKey}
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
