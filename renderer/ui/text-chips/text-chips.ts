/** A part of a text that stands for something, and counts as one character to whoever edits it. */
export interface TextChip {
  start: number
  end: number
  isActive?: boolean
  /** Only marked: its characters are edited like all others. */
  isOpen?: boolean
  /** For a mark that looks different. */
  className?: string
}

const contains = ({ start, end }: TextChip, offset: number) => start < offset && offset < end

/** The same stretch with every chip in it whole. */
export function widenToChips(chips: readonly TextChip[], start: number, end: number): [start: number, end: number] {
  const first = chips.find((chip) => contains(chip, start))
  const last = chips.find((chip) => contains(chip, end))
  return [first?.start ?? start, last?.end ?? end]
}

/** Where a caret goes that would rest inside a chip: behind it, or before it on the way back. */
export function caretBesideChips(chips: readonly TextChip[], offset: number, goesBack: boolean): number {
  const chip = chips.find((one) => contains(one, offset))
  if (!chip) return offset
  return goesBack ? chip.start : chip.end
}

interface TextRun {
  start: number
  text: string
  chip?: TextChip
}

/** The text cut at its chips, which are given in order. */
export function cutAtChips(text: string, chips: readonly TextChip[]): TextRun[] {
  const runs: TextRun[] = []
  let start = 0
  for (const chip of chips) {
    if (chip.start > start) runs.push({ start, text: text.slice(start, chip.start) })
    runs.push({ start: chip.start, text: text.slice(chip.start, chip.end), chip })
    start = chip.end
  }
  if (start < text.length) runs.push({ start, text: text.slice(start) })
  return runs
}
