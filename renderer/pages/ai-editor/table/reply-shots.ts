import type { ShotReply } from '../../../../common/records/remix'

export type ImportMode = 'overwrite' | 'append'

export interface ScriptTexts {
  lines: readonly string[]
  sceneNotes: readonly string[]
}

/** "01、开场" becomes "1. 开场". */
const withPlainNumber = (line: string) => line.replace(/^0(\d+)[.、]\s*/, '$1. ')

/** The row of each shot: the one that its name asks for, or the first that nobody asks for. */
function targetRows(shots: readonly ShotReply[]): number[] {
  const taken = new Set(shots.filter(({ shotIndex }) => shotIndex >= 1).map(({ shotIndex }) => shotIndex - 1))
  return shots.map(({ shotIndex }) => {
    if (shotIndex >= 1) return shotIndex - 1
    let row = 0
    while (taken.has(row)) row++
    taken.add(row)
    return row
  })
}

const isFilled = (text: string | undefined) => !!text?.trim()

/** A renamed shot carries no number, but its row is still known by the name. */
export const withRowsByName = (shots: readonly ShotReply[], shotNames: readonly string[]): ShotReply[] =>
  shots.map((shot) => (shot.shotIndex >= 1 ? shot : { ...shot, shotIndex: shotNames.indexOf(shot.shotName) + 1 }))

/** Whether a row that a shot goes to holds something already. */
export const meetsText = (shots: readonly ShotReply[], { lines, sceneNotes }: ScriptTexts): boolean =>
  targetRows(shots).some((row) => isFilled(lines[row]) || isFilled(sceneNotes[row]))

/** Rows below the last one that got a shot, but got none themselves, keep their texts and are named from 1. */
export function applyReplyShots(
  shots: readonly ShotReply[],
  { lines, sceneNotes }: ScriptTexts,
  mode: ImportMode,
): ScriptTexts & { missing: number[] } {
  const targets = targetRows(shots)
  const count = Math.max(0, ...targets.map((row) => row + 1))
  const padded = (texts: readonly string[]) => [...texts, ...Array<string>(Math.max(0, count - texts.length)).fill('')]
  const next = { lines: padded(lines), sceneNotes: padded(sceneNotes) }
  const missing: number[] = []
  const put = (texts: string[], row: number, text: string) => {
    const old = texts[row]
    if (mode === 'overwrite' || !isFilled(old)) texts[row] = text
    else if (text) texts[row] = `${old}\n${text}`
  }
  for (let row = 0; row < count; row++) {
    const shot = shots[targets.indexOf(row)]
    if (!shot) {
      missing.push(row + 1)
      continue
    }
    put(next.lines, row, shot.lines.map(withPlainNumber).join('\n'))
    put(next.sceneNotes, row, shot.sceneDesc ?? '')
  }
  return { ...next, missing }
}
