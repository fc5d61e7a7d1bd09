import { registerAudioStopper, stopAllAuditions } from '../../library/auditions'
import { Store } from '../../ui/store'

interface SampleSoundState {
  isPlaying: boolean
  /** The sound can't be played at all. */
  hasFailed: boolean
  speed: number
  /** 0 to 2; 1 is as loud as the file. */
  gain: number
}

/** A play that another source or a pause has overtaken. */
const isOvertaken = (failure: unknown) => failure instanceof DOMException && failure.name === 'AbortError'

/**
 * Plays one voice sample, up to twice as loud as its file. That takes a host which lets others work on its sounds; with
 * one that does not, the sample still plays, at most as loud as it is.
 */
export class SampleSound extends Store<SampleSoundState> {
  #element: HTMLAudioElement | undefined
  #context: AudioContext | undefined
  #amplifier: GainNode | undefined
  #isPlain = false
  #wantsToPlay = false
  #url = ''
  #unregister = () => {}

  constructor() {
    super({ isPlaying: false, hasFailed: false, speed: 1, gain: 1 })
  }

  /** Nothing plays before `play`, unless it is asked for here. */
  open(url: string, playsAtOnce = false): void {
    this.#dropElement()
    this.#url = url
    this.#wantsToPlay = playsAtOnce
    this.set({ hasFailed: false })
    if (!url) return
    this.#unregister()
    this.#unregister = registerAudioStopper(() => this.pause())
    this.#load()
  }

  toggle(): void {
    if (this.state.isPlaying) this.pause()
    else this.#play()
  }

  pause(): void {
    this.#wantsToPlay = false
    this.#element?.pause()
  }

  setSpeed(speed: number): void {
    this.set({ speed })
    this.#apply()
  }

  setGain(gain: number): void {
    this.set({ gain })
    this.#apply()
  }

  /** Speed and loudness stay for the next sample. */
  close(): void {
    this.open('')
    this.#unregister()
    void this.#context?.close()
    this.#context = undefined
  }

  #load() {
    const element = new Audio()
    this.#element = element
    element.preload = 'auto'
    // Has to be said before the file is opened, or the graph gets silence.
    if (!this.#isPlain) element.crossOrigin = 'anonymous'
    const isCurrent = () => this.#element === element
    element.onplay = () => isCurrent() && this.set({ isPlaying: true, hasFailed: false })
    const rest = () => {
      if (!isCurrent()) return
      this.#wantsToPlay = false
      this.set({ isPlaying: false })
    }
    element.onpause = rest
    element.onended = rest
    element.onerror = () => isCurrent() && this.#fail()
    if (!this.#isPlain && !this.#amplify(element)) {
      this.#playPlain()
      return
    }
    element.src = this.#url
    this.#apply()
    if (this.#wantsToPlay) this.#play()
  }

  #amplify(element: HTMLAudioElement): boolean {
    try {
      this.#context ??= new AudioContext()
      const amplifier = this.#context.createGain()
      this.#context.createMediaElementSource(element).connect(amplifier).connect(this.#context.destination)
      this.#amplifier = amplifier
      return true
    } catch {
      return false
    }
  }

  #apply() {
    const { speed, gain } = this.state
    if (!this.#element) return
    // Opening a file sets the speed back to the default one.
    this.#element.defaultPlaybackRate = speed
    this.#element.playbackRate = speed
    if (this.#amplifier) this.#amplifier.gain.value = gain
    else this.#element.volume = Math.min(1, gain)
  }

  #play() {
    const element = this.#element
    if (!element) return
    stopAllAuditions()
    this.#wantsToPlay = true
    // A file that once failed is not asked for again by itself.
    if (element.error) element.load()
    void this.#context?.resume()
    element.play().catch((failure: unknown) => {
      if (this.#element === element && !isOvertaken(failure) && !element.error) this.#fail()
    })
  }

  #fail() {
    if (!this.#isPlain) this.#playPlain()
    else {
      this.#wantsToPlay = false
      this.set({ isPlaying: false, hasFailed: true })
    }
  }

  /** An element that was once wired into the graph can't be taken out of it. */
  #playPlain() {
    const wantsToPlay = this.#wantsToPlay
    this.#isPlain = true
    this.#dropElement()
    this.#wantsToPlay = wantsToPlay
    this.#load()
  }

  #dropElement() {
    const element = this.#element
    this.#element = undefined
    this.#amplifier?.disconnect()
    this.#amplifier = undefined
    element?.pause()
    element?.removeAttribute('src')
    // Ends the transfer of what nobody will hear.
    element?.load()
    this.set({ isPlaying: false })
  }
}
