// What the page learns of the timeline: its state after every change, and the selection kind by kind.
import { useEffect, useEffectEvent, useRef } from 'react'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { type ClipPlace, clipPlaces, findClip } from '../../model/document/lookup'
import { voiceSourceOf } from '../../model/document/queries'
import { ticksToSeconds } from '../../model/document/time'
import { isVoiceLane } from '../../model/document/track-rules'
import { playbackSnapshotOf } from '../playback-snapshot-of'
import { type Editor, useEditorView } from '../state/editor'
import type { TimelineEditorProps, TimelineSelectionCallbacks } from '../timeline-contract'

export function useStateReports(
  editor: Editor,
  onTimelineStateChange: TimelineEditorProps['onTimelineStateChange'],
): void {
  const project = useEditorView(editor, (view) => view.state.project)
  const selection = useEditorView(editor, (view) => view.state.selection)
  const isElsewhere = useEditorView(editor, (view) => view.isElsewhere)
  const report = useEffectEvent((project: MixProject, selection: ReadonlySet<string>, isElsewhere?: boolean) => {
    const seconds = ticksToSeconds(editor.playhead.tick)
    onTimelineStateChange?.(playbackSnapshotOf(project, seconds, presentOf(project, selection), isElsewhere))
  })
  useEffect(() => report(project, selection, isElsewhere), [project, selection, isElsewhere])
  // The playhead moves without drawing the timeline.
  useEffect(
    () => editor.playhead.subscribeMoves(() => report(editor.project, editor.state.selection, editor.view.isElsewhere)),
    [editor],
  )
}

/** Deleted clips stay selected in case they come back, but count for nothing. */
const presentOf = (project: MixProject, selection: ReadonlySet<string>): ReadonlySet<string> =>
  new Set(clipPlaces(project, selection).keys())

type Kind = 'text' | 'video' | 'bgm' | 'voice'

/** A copy on the edit track answers the clip that it stands for, whose settings it follows. */
function shownPlace(project: MixProject, place: ClipPlace): ClipPlace {
  if (place.clip.kind === 'voice') return voiceSourceOf(project, place) ?? place
  if (place.track.kind !== 'edit' || place.clip.kind !== 'video') return place
  return findClip(project, place.clip.editSourceClipId) ?? place
}

function kindOf({ clip, track }: ClipPlace): Kind | undefined {
  if (clip.kind === 'text' && (track.kind === 'text' || track.kind === 'edit')) return 'text'
  if (clip.kind === 'video' && track.kind === 'video') return 'video'
  if (clip.kind === 'audio' && track.kind === 'bgm') return 'bgm'
  return clip.kind === 'voice' && isVoiceLane(track) ? 'voice' : undefined
}

interface Selected {
  kind?: Kind
  place?: ClipPlace
  texts: readonly MixClip[]
  videos: readonly MixClip[]
}

function selectedOf(project: MixProject, selection: ReadonlySet<string>): Selected {
  const places = [...clipPlaces(project, selection).values()]
  const [first] = places
  if (places.length === 1 && first) {
    const place = shownPlace(project, first)
    return { kind: kindOf(place), place, texts: [], videos: [] }
  }
  const clips = places.map(({ clip }) => clip)
  const texts = clips.filter((clip) => clip.kind === 'text')
  return { texts, videos: clips.every((clip) => clip.kind === 'video') ? clips : [] }
}

const idsOf = (clips: readonly MixClip[]): string => clips.map(({ id }) => id).join('\n')

/** What ends is told before what begins: the page closes one inspector and opens the next. */
export function useSelectionReports(editor: Editor, callbacks: TimelineSelectionCallbacks): void {
  const project = useEditorView(editor, (view) => view.state.project)
  const selection = useEditorView(editor, (view) => view.state.selection)
  const told = useRef<Selected>({ texts: [], videos: [] })
  const toldOf = useRef(selection)
  const report = useEffectEvent((now: Selected) => {
    const before = told.current
    told.current = now
    const isChosenAnew = selection !== toldOf.current
    toldOf.current = selection
    const single: Record<Kind, ((clip?: MixClip, track?: MixTrack) => void) | undefined> = {
      text: callbacks.onSelectTextClip,
      video: callbacks.onSelectVideoClip,
      bgm: callbacks.onSelectBgmClip,
      voice: callbacks.onSelectVoiceClip,
    }
    const isSameClip = before.kind === now.kind && before.place?.clip.id === now.place?.clip.id
    if (before.kind && before.kind !== now.kind) single[before.kind]?.()
    if (before.texts.length > 0 && now.texts.length === 0) callbacks.onSelectTextClipBatch?.([])
    if (before.videos.length > 0 && now.videos.length === 0) callbacks.onSelectVideoClipBatch?.([])
    if (now.kind && (!isSameClip || isChosenAnew)) single[now.kind]?.(now.place?.clip, now.place?.track)
    if (now.texts.length > 0 && idsOf(now.texts) !== idsOf(before.texts)) callbacks.onSelectTextClipBatch?.(now.texts)
    if (now.videos.length > 0 && idsOf(now.videos) !== idsOf(before.videos))
      callbacks.onSelectVideoClipBatch?.(now.videos)
  })
  useEffect(() => report(selectedOf(project, selection)), [project, selection])
}
