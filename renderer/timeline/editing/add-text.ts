import type { MixProject } from '../../../common/records/mix-project'
import type { I18nKey } from '../../i18n/translate'
import { addFreeText, insertCompositeText } from '../../model/commands/insert'
import { addSubtitleSegment } from '../../model/commands/subtitles'
import { trackById } from '../../model/document/lookup'
import { pixelsToTicks } from '../../model/document/time'
import type { Editor } from '../state/editor'

/** Shorter ones could not be taken hold of. */
const MIN_TEXT_PX = 20

/** Adds a text and selects it, so that its inspector opens. */
function add(editor: Editor, change: (project: MixProject) => MixProject, refusal: I18nKey): void {
  const before = new Set(editor.project.tracks.flatMap((track) => track.clips.map((clip) => clip.id)))
  if (!editor.edit(change)) {
    editor.say(refusal)
    return
  }
  const added = editor.project.tracks
    .filter((track) => track.kind === 'text')
    .flatMap((track) => track.clips)
    .filter((clip) => !before.has(clip.id))
  editor.select(added.map((clip) => clip.id))
}

const refusalOf = (editor: Editor, trackId: string, reason: I18nKey): I18nKey =>
  trackById(editor.project, trackId)?.locked ? 'timeline.refusal.locked' : reason

export function addTextAt(editor: Editor, trackId: string, tick: number): void {
  const minDurationTicks = pixelsToTicks(MIN_TEXT_PX, editor.state.pixelsPerSecond)
  const change = (project: MixProject) => addFreeText(project, trackId, tick, { minDurationTicks })
  add(editor, change, refusalOf(editor, trackId, 'timeline.toast.textNoSpace'))
}

export const addSubtitleAt = (editor: Editor, trackId: string, tick: number): void =>
  add(
    editor,
    (project) => addSubtitleSegment(project, trackId, tick),
    refusalOf(editor, trackId, 'timeline.toast.textNoSpace'),
  )

export const addCompositeTextAt = (editor: Editor, trackId: string, tick?: number): void =>
  add(
    editor,
    (project) => insertCompositeText(project, trackId, tick),
    refusalOf(editor, trackId, 'timeline.toast.compositeTextNoVideo'),
  )
