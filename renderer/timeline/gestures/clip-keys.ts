// Clips by keyboard: Tab comes to one of them, the arrows lead on from there, and Enter does what a click does.
import { type ClipPlace, clipEnd, compareClips } from '../../model/document/lookup'
import type { Editor } from '../state/editor'
import { seekToStart } from '../state/seek'
import { isUnderPlayhead, type Lanes, showMedia } from './clip-pointer'
import { shownEnd } from './layout'

/** How many clips to the side, or rows with clips down. */
type Step = readonly [across: number, down: number]
const STEPS: Readonly<Record<string, Step>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

const drawnClips = ({ rows, slotEnds }: Lanes): ClipPlace[][] =>
  rows
    .filter(({ folded }) => !folded)
    .map(({ track }) =>
      track.clips
        .filter((clip) => shownEnd(track, clip, slotEnds) > clip.timelineStart)
        .sort(compareClips)
        .map((clip) => ({ clip, track })),
    )
    .filter((places) => places.length > 0)

function firstClip({ state, playhead }: Editor, lanes: Lanes): ClipPlace | undefined {
  const places = drawnClips(lanes).flat()
  const isHere = ({ clip }: ClipPlace) => clip.timelineStart <= playhead.tick && playhead.tick < clipEnd(clip)
  return places.find(({ clip }) => state.selection.has(clip.id)) ?? places.find(isHere) ?? places[0]
}

function clipBeside(lanes: Lanes, { clip: from, track }: ClipPlace, [across, down]: Step): ClipPlace | undefined {
  const rows = drawnClips(lanes)
  const row = rows.findIndex(([first]) => first?.track === track)
  if (across !== 0) return rows[row]?.[(rows[row]?.findIndex(({ clip }) => clip === from) ?? 0) + across]
  const places = rows[row + down] ?? []
  return places.findLast(({ clip }) => clip.timelineStart <= from.timelineStart) ?? places[0]
}

export function reachedClip({ view }: Editor, { rows }: Lanes): ClipPlace | undefined {
  for (const { track } of rows) {
    const clip = track.clips.find(({ id }) => id === view.reachedId)
    if (clip) return { clip, track }
  }
  return undefined
}

function reach(editor: Editor, place: ClipPlace | undefined): void {
  if (!place) return
  editor.show({ reachedId: place.clip.id })
  editor.revealClip(place.clip.id)
}

/** The focus has come to the timeline. */
export const enterClips = (editor: Editor, lanes: Lanes): void =>
  reach(editor, reachedClip(editor, lanes) ?? firstClip(editor, lanes))

export function leaveClips(editor: Editor): void {
  if (editor.view.reachedId !== undefined) editor.show({ reachedId: undefined })
}

function choose(editor: Editor, { slotEnds }: Lanes, { clip, track }: ClipPlace, adds: boolean): void {
  const { selection } = editor.state
  const others = [...selection].filter((id) => id !== clip.id)
  if (adds) {
    editor.select(selection.has(clip.id) ? others : [...others, clip.id])
    return
  }
  editor.select([clip.id])
  showMedia(editor, clip)
  if (!isUnderPlayhead(editor, { clip, track }, slotEnds)) seekToStart(editor, clip)
}

/** True when the key was meant for the clips; with none reached the arrows move the playhead, as everywhere. */
export function pressOnClips(
  editor: Editor,
  lanes: Lanes,
  { key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>,
): boolean {
  if (editor.view.reachedId === undefined) return false
  const place = reachedClip(editor, lanes)
  const step = STEPS[key]
  if (step) reach(editor, place ? clipBeside(lanes, place, step) : firstClip(editor, lanes))
  else if (key === 'Enter') place && choose(editor, lanes, place, shiftKey)
  else if (key === 'Escape') leaveClips(editor)
  else return false
  return true
}
