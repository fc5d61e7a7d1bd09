import { ReadingVoices } from './reading-voices'
import { type ReadingSurroundings, Readings } from './readings'

/** The voice of the page and what it reads with it; both live as long as the page. */
export class ReadingDesk {
  readonly voices = new ReadingVoices()
  readonly readings: Readings
  readonly surroundings: ReadingSurroundings

  constructor(page: Omit<ReadingSurroundings, 'voices'>) {
    this.surroundings = { ...page, voices: this.voices }
    this.readings = new Readings(this.surroundings)
  }
}
