/*
 * Finds the width in pixels of the widest script line, measuring on one shared canvas and
 * remembering the width of each line.
 */
import type { TaskShot } from '../../../../common/records/remix'

const FONT = '400 13px "PingFang SC", "Hiragino Sans GB", "Microsoft YaHei", "Segoe UI", sans-serif'
const CHARACTER_WIDTH = 13

/**
 * Undefined until first needed; null when there is no 2D context, so creating one isn't tried
 * again.
 */
let canvas: CanvasRenderingContext2D | null | undefined
const widths = new Map<string, number>()

function lineWidth(line: string): number {
  const known = widths.get(line)
  if (known !== undefined) return known
  if (canvas === undefined) {
    canvas = document.createElement('canvas').getContext('2d')
    if (canvas) canvas.font = FONT
  }
  // Without a canvas, ten characters count as 130 pixels.
  const width = Math.ceil(canvas?.measureText(line).width ?? [...line].length * CHARACTER_WIDTH)
  // Every state of a line that was ever typed would stay otherwise.
  if (widths.size > 2000) widths.clear()
  widths.set(line, width)
  return width
}

export function widestScriptLine(shots: readonly TaskShot[]): number {
  let widest = 0
  for (const { rewriteTexts, scriptText } of shots) {
    // The script counts only for a shot without rewrites.
    const lines = rewriteTexts.length ? rewriteTexts : [scriptText]
    for (const line of lines) if (line.trim()) widest = Math.max(widest, lineWidth(line.trim()))
  }
  return widest
}
