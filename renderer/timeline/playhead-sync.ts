/** Reports of the preview that come this soon after a seek still tell the old time. */
export const SEEK_ECHO_GUARD_MS = 250
export const PLAYHEAD_SYNC_INTERVAL_MS = 100
const JUMP_SECONDS = 0.25

/** A time that the preview reported, and when. */
export interface PlayheadReport {
  at: number
  seconds: number
}

/** The preview reports its time with every picture; the page follows less often, but at once when it jumps. */
export const shouldSyncPlayhead = (last: PlayheadReport, seconds: number, now: number, forced = false): boolean =>
  forced || Math.abs(seconds - last.seconds) > JUMP_SECONDS || now - last.at >= PLAYHEAD_SYNC_INTERVAL_MS
