// Pieces of drawings on a square of 480 by 480.

/** Colours of one look: the light and the dark end of the body, and what is written on it. */
export interface Paint {
  from: string
  to: string
  ink?: string
}
export const PAINTS = {
  red: { from: '#ff6b57', to: '#e4122f' },
  orange: { from: '#ffb03a', to: '#ff5a1f' },
  yellow: { from: '#ffe45c', to: '#ffb800', ink: '#5a2b00' },
  pink: { from: '#ff9ac4', to: '#f2317f' },
  teal: { from: '#2fe0dc', to: '#00919c' },
  blue: { from: '#6ab7ff', to: '#2257e7' },
  white: { from: '#ffffff', to: '#f0f3f7', ink: '#22262e' },
} satisfies Record<string, Paint>

/** A drawing with a soft shadow; "url(#body)" paints with the look's colours. */
export const drawing = (
  { from, to }: Paint,
  content: string,
) => `<svg xmlns="http://www.w3.org/2000/svg" width="480" height="480" viewBox="0 0 480 480">
<defs>
  <linearGradient id="body" x1="0" y1="0" x2="0.25" y2="1"><stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>
  <filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur in="SourceAlpha" stdDeviation="7"/><feOffset dy="9" result="blur"/><feComponentTransfer in="blur" result="shadow"><feFuncA type="linear" slope="0.32"/></feComponentTransfer><feMerge><feMergeNode in="shadow"/><feMergeNode in="SourceGraphic"/></feMerge></filter>
</defs>
<g filter="url(#soft)">${content}</g>
</svg>`

export const shape = (d: string, outline = 14) =>
  `<path d="${d}" fill="url(#body)" stroke="#fff" stroke-width="${outline}" stroke-linejoin="round" stroke-linecap="round"/>`

interface Lettering {
  x?: number
  y?: number
  size: number
  ink?: string
  turn?: number
}
export const letters = (text: string, { x = 240, y = 240, size, ink = '#fff', turn = 0 }: Lettering) => {
  // The middle of Chinese letters lies about a third of their size above the baseline.
  return `<text x="${x}" y="${y + size * 0.36}" font-size="${size}" text-anchor="middle" fill="${ink}" stroke="${ink}" stroke-width="${size / 24}" transform="rotate(${turn} ${x} ${y})">${text}</text>`
}

const point = (angle: number, radius: number, x: number, y: number) =>
  `${(x + radius * Math.sin(angle)).toFixed(1)} ${(y - radius * Math.cos(angle)).toFixed(1)}`

/** A star or a seal, by how deep its notches are. */
export function burst(points: number, depth: number, radius = 205, x = 240, y = 240): string {
  const corners = Array.from({ length: points * 2 }, (_, index) =>
    point((Math.PI * index) / points, index % 2 ? radius * depth : radius, x, y),
  )
  return `M${corners.join(' L')}Z`
}

export const heart = (x: number, y: number, size: number) => {
  const at = (dx: number, dy: number) => `${(x + dx * size).toFixed(1)} ${(y + dy * size).toFixed(1)}`
  return `M${at(0, 0.85)} C${at(-1.25, 0.05)} ${at(-0.95, -0.85)} ${at(-0.45, -0.8)} C${at(-0.2, -0.78)} ${at(0, -0.6)} ${at(0, -0.35)} C${at(0, -0.6)} ${at(0.2, -0.78)} ${at(0.45, -0.8)} C${at(0.95, -0.85)} ${at(1.25, 0.05)} ${at(0, 0.85)}Z`
}

/** Four curved points, as light sparkles. */
export const sparkle = (x: number, y: number, size: number) =>
  `M${x} ${y - size} Q${x + size * 0.14} ${y - size * 0.14} ${x + size} ${y} Q${x + size * 0.14} ${y + size * 0.14} ${x} ${y + size} Q${x - size * 0.14} ${y + size * 0.14} ${x - size} ${y} Q${x - size * 0.14} ${y - size * 0.14} ${x} ${y - size}Z`

export const shine =
  '<path d="M120 150 Q150 96 214 84" fill="none" stroke="#fff" stroke-opacity="0.55" stroke-width="16" stroke-linecap="round"/>'
