// The picture of one shot: as long as its voice speaks, from the shot's materials or from the source video. Seconds.
import type { VariantSegment } from '../../../../common/records/variant'
import type { EasyMixLocalVideo } from '../document/records'

/** A shorter piece would only flash up. */
const LEAST_PIECE = 0.05
const FIT_EPSILON = 0.001
/** Materials that cover this much of the time are played slower, others begin again. */
const MIN_FIT_SPEED = 0.8
/** One for all shots, or the source video would be fetched once for each. */
export const ORIGINAL_MATERIAL_ID = 'easy-mix-original'

export type ShotPiece = Pick<VariantSegment, 'materialId' | 'url' | 'name' | 'durationSeconds' | 'sourceStart'> &
  Required<Pick<VariantSegment, 'sourceDuration' | 'speed'>>

/** Where a file ends too soon, players and films hold its last picture. */
export const originalVideoPiece = (url: string, sourceStart: number, seconds: number): ShotPiece => ({
  ...{
    materialId: ORIGINAL_MATERIAL_ID,
    url,
    sourceStart,
    durationSeconds: seconds,
    sourceDuration: seconds,
    speed: 1,
  },
})

const pieceOf = ({ id, playUrl, name, durationSeconds }: EasyMixLocalVideo, gap: number): ShotPiece => {
  const length = Math.min(durationSeconds, gap)
  const source = { materialId: id, url: playUrl, name, sourceStart: 0, sourceDuration: length }
  return { ...source, durationSeconds: length, speed: 1 }
}

const lengthOf = (pieces: readonly ShotPiece[]): number =>
  pieces.reduce((sum, { durationSeconds }) => sum + durationSeconds, 0)

/** First the drawn one, then always the one that fills the gap best. */
function pickShotMaterials(seconds: number, first: EasyMixLocalVideo, pool: readonly EasyMixLocalVideo[]) {
  const unused = pool.filter(({ id }) => id !== first.id)
  const pieces: ShotPiece[] = []
  let gap = seconds
  for (let next: EasyMixLocalVideo | undefined = first; next; ) {
    pieces.push(pieceOf(next, gap))
    gap = seconds - lengthOf(pieces)
    if (gap <= LEAST_PIECE) break
    const distance = ({ durationSeconds }: EasyMixLocalVideo) => Math.abs(durationSeconds - gap)
    next = unused.toSorted((a, b) => distance(a) - distance(b))[0]
    if (next) unused.splice(unused.indexOf(next), 1)
  }
  return pieces
}

/** The last material again and again. What is left then is too short for a piece: its last picture stays. */
function loopLastMaterial(pieces: readonly ShotPiece[], seconds: number, pool: readonly EasyMixLocalVideo[]) {
  const looped = [...pieces]
  const material = pool.find(({ id }) => id === pieces.at(-1)?.materialId)
  let gap = seconds - lengthOf(looped)
  while (material && gap > LEAST_PIECE) {
    looped.push(pieceOf(material, gap))
    gap = seconds - lengthOf(looped)
  }
  const last = looped.at(-1)
  if (last && gap > 0) looped.splice(-1, 1, { ...last, durationSeconds: last.durationSeconds + gap })
  return looped
}

/** `first` is one of the pool. */
export function fitShotVideo(
  seconds: number,
  first: EasyMixLocalVideo,
  pool: readonly EasyMixLocalVideo[],
): ShotPiece[] {
  const pieces = pickShotMaterials(seconds, first, pool)
  const speed = lengthOf(pieces) / seconds
  if (lengthOf(pieces) >= seconds - FIT_EPSILON) return pieces
  if (speed < MIN_FIT_SPEED - FIT_EPSILON) return loopLastMaterial(pieces, seconds, pool)
  return pieces.map((piece) => ({ ...piece, speed, durationSeconds: piece.sourceDuration / speed }))
}
