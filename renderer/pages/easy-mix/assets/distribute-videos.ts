// Spreads videos over shots: none gets a second one before all have a first, and lengths should match.
export interface DistributionShot {
  shotId: string
  sort: number
  durationSeconds: number
}

export interface ShotVideoAssignment<Video> {
  shotId: string
  video: Video
}

export interface DistributionOptions {
  targetShotIds: ReadonlySet<string>
  /** In any order; the longest first otherwise. */
  shuffleVideos: boolean
  random?: () => number
}

const SHORTEST_SHOT = 0.05
/** What the seconds that a shot has already count against its length. */
const LOAD_WEIGHT = 0.35

export function shuffleInPlace<Value>(values: Value[], random: () => number): Value[] {
  for (let last = values.length - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1))
    ;[values[last], values[other]] = [values[other] as Value, values[last] as Value]
  }
  return values
}

/** One entry for each video, in the order in which they were given away. */
export function distributeVideosToShots<Video extends { durationSeconds: number }>(
  videos: readonly Video[],
  shots: readonly DistributionShot[],
  { targetShotIds, shuffleVideos, random = Math.random }: DistributionOptions,
): ShotVideoAssignment<Video>[] {
  const targets = shots
    .filter(({ shotId }) => targetShotIds.has(shotId))
    .toSorted((a, b) => a.sort - b.sort)
    .map(({ shotId, durationSeconds }) => ({
      shotId,
      seconds: Math.max(SHORTEST_SHOT, durationSeconds),
      count: 0,
      load: 0,
    }))
  const ordered = shuffleVideos
    ? shuffleInPlace([...videos], random)
    : videos.toSorted((a, b) => b.durationSeconds - a.durationSeconds)
  return ordered.flatMap((video) => {
    const length = Math.max(0, video.durationSeconds)
    const least = Math.min(...targets.map(({ count }) => count))
    const misfit = ({ seconds, load }: (typeof targets)[number]) => Math.abs(length - seconds) + LOAD_WEIGHT * load
    const [chosen] = targets.filter(({ count }) => count === least).toSorted((a, b) => misfit(a) - misfit(b))
    if (!chosen) return []
    chosen.count++
    chosen.load += length
    return { shotId: chosen.shotId, video }
  })
}
