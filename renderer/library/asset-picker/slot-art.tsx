import { Plus } from 'lucide-react'
import type { AssetPickerKind } from './asset-kinds'
import './slot-art.css'

type SlotKind = Exclude<AssetPickerKind, 'source'>

const LANDSCAPES =
  'M30 24h38a6 6 0 0 1 6 6v26M22 34h38a6 6 0 0 1 6 6v28a6 6 0 0 1-6 6H22a6 6 0 0 1-6-6V40a6 6 0 0 1 6-6zM16 66l14-14 12 12 8-7 16 13'
const SPARKLE = 'M80 62c1 6 2 7 8 8-6 1-7 2-8 8-1-6-2-7-8-8 6-1 7-2 8-8z'

const DRAWINGS: Readonly<Record<SlotKind, { path: string; circles?: [x: number, y: number, r: number][] }>> = {
  product: {
    path: 'M30 34h16v-8H30zM27 40c0-4 3-6 3-6h16s3 2 3 6v34a4 4 0 0 1-4 4H31a4 4 0 0 1-4-4zM27 50h22M27 64h22M57 48h18a2 2 0 0 1 2 2v26a2 2 0 0 1-2 2H57M66 48v12',
  },
  person: {
    path: 'M48 20c8 0 13 6 13 14s-5 16-13 16-13-8-13-16 5-14 13-14zM22 78c0-12 8-19 19-20 2 3 4 4 7 4s5-1 7-4c11 1 19 8 19 20z',
  },
  background: { path: LANDSCAPES + SPARKLE, circles: [[52, 46, 4]] },
  voice: {
    path: 'M48 18a11 11 0 0 1 11 11v18a11 11 0 0 1-22 0V29a11 11 0 0 1 11-11zM27 46c0 12 9 21 21 21s21-9 21-21M48 67v11M37 78h22',
  },
  bgm: {
    path: 'M38 68V30l34-8v38M38 42l34-8',
    circles: [
      [30, 68, 8],
      [64, 60, 8],
    ],
  },
}

/** What an empty slot waits for. */
export function SlotArt({ kind }: { kind: SlotKind }) {
  const { path, circles = [] } = DRAWINGS[kind]
  return (
    <svg className="slot-art" viewBox="0 0 96 96" aria-hidden="true">
      <path d={path} />
      {circles.map(([x, y, r]) => (
        <circle key={x} cx={x} cy={y} r={r} />
      ))}
    </svg>
  )
}

/** Says that the slot can be filled. */
export const SlotPlus = () => (
  <span className="slot-plus">
    <Plus className="i i-12" />
  </span>
)
