// Hands that don't know what they do: presses, moves, releases, Escape and keys anywhere on random timelines.
import { expect, test } from 'vitest'
import type { MixProject } from '../../../common/records/mix-project'
import { slotsOf } from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { TIMELINE_LEFT_INSET, TRACK_HEADER_WIDTH } from '../../model/document/timeline-layout'
import { projectForEditing } from '../../model/reader/read-project'
import { deepFreeze } from '../../model/testing/freeze'
import { findViolations } from '../../model/testing/invariants'
import { randomProject } from '../../model/testing/random-project'
import { Seeded } from '../../model/testing/seeded'
import { regroupTextTracks } from '../../model/tracks/text-groups'
import { perform, TIMELINE_ACTIONS } from '../actions'
import { Editor } from '../state/editor'
import { openedState } from '../state/editor-state'
import { onShow } from '../state/on-show'
import { RULER_HEIGHT } from '../state/viewport'
import { type Lanes, openUnder, press, send } from './clip-pointer'
import { placeRows, rowsEnd, slotEndsOf } from './layout'

const PROJECTS = 120
const STEPS = 25

function lanesOf(project: MixProject): Lanes {
  return { rows: placeRows(project, onShow(project).textGroupId), slotEnds: slotEndsOf(slotsOf(project)) }
}

interface Point {
  clientX: number
  clientY: number
}

/** Mostly on a clip, often near one of its ends. */
function somewhere(editor: Editor, random: Seeded): Point {
  const { rows } = lanesOf(editor.project)
  const row = random.pick(rows)
  const clientY =
    RULER_HEIGHT + (random.chance(0.9) ? row.top + random.int(1, row.height - 1) : random.int(0, rowsEnd(rows)))
  const clip = row.track.clips.length > 0 && random.chance(0.9) ? random.pick(row.track.clips) : undefined
  const x = (tick: number) => ticksToPixels(tick, editor.state.pixelsPerSecond)
  const start = clip ? x(clip.timelineStart) : random.int(0, 2000)
  const width = clip ? x(clip.timelineDuration) : 0
  const within = random.pick([2, width / 2, width / 3, width - 2])
  return { clientX: TRACK_HEADER_WIDTH + TIMELINE_LEFT_INSET + start + within, clientY }
}

function drag(editor: Editor, random: Seeded): void {
  const from = somewhere(editor, random)
  press(editor, lanesOf(editor.project), { ...from, ctrlKey: random.chance(0.3), metaKey: false, shiftKey: false })
  const target = random.chance(0.5) ? somewhere(editor, random) : from
  for (const share of random.times(0, 3, () => random.int(1, 10) / 10)) {
    const x = from.clientX + (target.clientX - from.clientX) * share + random.int(-200, 200)
    const y = from.clientY + (target.clientY - from.clientY) * share
    send(editor, { type: 'move', at: editor.viewport.placeOf(x, y) })
  }
  send(editor, { type: random.chance(0.85) ? 'release' : 'cancel' })
}

function act(editor: Editor, random: Seeded): string {
  if (random.chance(0.6)) {
    drag(editor, random)
    return 'drag'
  }
  if (random.chance(0.15)) {
    openUnder(editor, lanesOf(editor.project), somewhere(editor, random))
    return 'double click'
  }
  if (random.chance(0.3)) editor.playhead.moveTo(random.int(0, editor.project.duration))
  const action = random.pick(TIMELINE_ACTIONS)
  perform(editor, action)
  return action.id
}

const content = ({ activeSelection: _, ...rest }: MixProject) => rest

test('whatever the hands do, the timeline keeps its rules, and undoing all brings it back', () => {
  let changes = 0
  for (let seed = 1; seed <= PROJECTS; seed++) {
    const random = new Seeded(seed)
    const start = deepFreeze(projectForEditing(randomProject(seed)))
    const known = new Set(findViolations(start).map(({ invariant }) => invariant))
    const editor = new Editor(openedState(start))
    const done: string[] = []
    for (let step = 0; step < STEPS; step++) {
      done.push(act(editor, random))
      deepFreeze(editor.project)
      const broken = findViolations(editor.project).filter(({ invariant }) => !known.has(invariant))
      expect(broken, `project ${seed}: ${done.join(', ')}`).toEqual([])
      const isInShape = regroupTextTracks(editor.project) === editor.project
      expect(isInShape, `text groups of project ${seed}: ${done.join(', ')}`).toBe(true)
    }
    changes += editor.state.past.length
    const undo = TIMELINE_ACTIONS.find(({ id }) => id === 'undo')
    while (editor.state.past.length > 0) undo?.run(editor)
    expect(content(editor.project), `project ${seed}: ${done.join(', ')}`).toEqual(content(start))
  }
  expect(changes).toBeGreaterThan(PROJECTS * 3)
})
