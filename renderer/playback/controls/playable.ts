/** What a seek bar and a play button work with. Time in seconds. */
export interface Playable {
  readonly time: number
  readonly duration: number
  readonly isPlaying: boolean
  subscribe(listener: () => void): () => void
  toggle(): void
  seek(seconds: number): void
  /** The pointer rests on this place of the seek bar. */
  expect?(seconds: number): void
}
