/*
 * Translates the paints, strokes and effects of a design node into CSS values. Colours all pass
 * through designColorToRgba, and each caller decides which opacity becomes the alpha. The
 * functions for fills, strokes and shadows return undefined when there is nothing to draw.
 */
import type { DesignColor, LayoutEffect, LayoutPaint } from './layout-node'

/**
 * The colour's own `a` is not read here; a caller that wants it passes it as alpha. A missing
 * channel counts as 0, a missing colour is transparent.
 */
export function designColorToRgba(color: DesignColor | undefined, alpha = 1): string {
  if (!color) return 'transparent'
  const channel = (value = 0) => Math.round(value * 255)
  return `rgba(${channel(color.r)}, ${channel(color.g)}, ${channel(color.b)}, ${alpha})`
}

export function gradientPaint({ type, gradientStops = [], gradientTransform, opacity = 1 }: LayoutPaint): string {
  // Stops without a colour are dropped. A stop's own alpha comes before the opacity of the whole
  // paint.
  const stops = gradientStops
    .filter(({ color }) => color)
    .map(({ color, position = 0 }) => `${designColorToRgba(color, color?.a ?? opacity)} ${Math.round(position * 100)}%`)
    .join(', ')
  if (type === 'GRADIENT_RADIAL') return `radial-gradient(circle, ${stops})`
  // CSS counts angles clockwise from the top. Without a matrix the pair is 1 and 0, which gives
  // 90deg; 0 and 1 give 180deg.
  const across = gradientTransform?.[0]?.[0] ?? 1
  const down = gradientTransform?.[1]?.[0] ?? 0
  return `linear-gradient(${Math.round((Math.atan2(across, -down) * 180) / Math.PI)}deg, ${stops})`
}

/** Only the first paint counts, also when it is hidden. */
export function fillPaint(fills: LayoutPaint[] | undefined): string | undefined {
  const fill = fills?.[0]
  // Gradients return before the visibility check, so that check affects only the other paints.
  if (fill?.type === 'GRADIENT_LINEAR' || fill?.type === 'GRADIENT_RADIAL') return gradientPaint(fill)
  if (!fill || fill.visible === false) return undefined
  if (fill.type === 'SOLID') return designColorToRgba(fill.color, fill.opacity)
  return fill.type === 'IMAGE' && fill.imageUrl ? `url(${fill.imageUrl})` : undefined
}

export function strokeColorOf(strokes: LayoutPaint[] | undefined): string | undefined {
  const stroke = strokes?.[0]
  // Only an explicit false hides a stroke; a missing flag means visible.
  return stroke && stroke.visible !== false ? designColorToRgba(stroke.color, stroke.opacity) : undefined
}

export function effectsToBoxShadow(effects: LayoutEffect[] = []): string | undefined {
  const shadows = effects
    .filter(({ visible }) => visible !== false)
    .map(({ type, color, opacity, offset, radius = 0, spread = 0 }) => {
      const inset = type === 'INNER_SHADOW' ? 'inset ' : ''
      const place = `${offset?.x ?? 0}px ${offset?.y ?? 0}px ${radius}px ${spread}px`
      return `${inset}${place} ${designColorToRgba(color, opacity)}`
    })
  // With no visible effect the joined string is empty and becomes undefined, so no shadow is set.
  return shadows.join(', ') || undefined
}
