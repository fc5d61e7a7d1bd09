import { useMemo } from 'react'
import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { type Translate, useI18n } from '../../i18n/locale'
import { isFreeTextTrack, isOrdinaryVideoTrack, isSubtitleLane } from '../../model/document/track-rules'
import { textGroupIdOf, textGroupsOf } from '../../model/tracks/text-groups'
import { DEFAULT_VOICE_GROUP_ID } from '../../model/tracks/voice-groups'
import type { RowPlace } from '../gestures/layout'
import { localizedTrackName } from '../labels'
import { type Editor, useEditorView } from '../state/editor'
import { type OnShow, onShow } from '../state/on-show'
import { TrackHead, type TrackHeadProps } from './track-heads'

type GroupLook = Pick<TrackHeadProps, 'name' | 'group' | 'folds'>

/** With several text groups to choose from, each has a number, and the first one folds the others. */
function textLook(project: MixProject, track: MixTrack, { textGroupId }: OnShow, t: Translate): GroupLook | undefined {
  const filled = textGroupsOf(project).filter((group) => group.hasClips)
  const index = filled.findIndex((group) => group.id === textGroupIdOf(track))
  const group = filled[index]
  if (filled.length < 2 || !group) return undefined
  if (group.tracks[0]?.id !== track.id) return { name: localizedTrackName(track, t), group: 'child' }
  const isShown = group.id === textGroupId
  return {
    name: t('trackHeader.textGroupName', { index: index + 1 }),
    group: !isShown && project.textGroupsCollapsed ? 'folded' : 'head',
    folds: isShown ? (project.textGroupsCollapsed ? 'closed' : 'open') : undefined,
  }
}

/** Numbered as in the subtitle panel: stored names count the lines of one import, and the next one begins at 1 again. */
function voiceName(project: MixProject, track: MixTrack, t: Translate): string | undefined {
  const groups = project.tracks.filter(isSubtitleLane).map(({ voiceGroupId }) => voiceGroupId)
  const index = groups.indexOf(track.voiceGroupId) + 1
  if (!track.voiceLane || track.voiceGroupId === DEFAULT_VOICE_GROUP_ID || index === 0) return undefined
  const isSubtitle = track.voiceLane === 'subtitle'
  return t(isSubtitle ? 'trackHeader.nameVoiceSubtitleIndexed' : 'trackHeader.nameVoiceAudioIndexed', { index })
}

const COMPOSITE_NAMES = {
  header: 'trackHeader.compositeName',
  video: 'trackHeader.compositeVideo',
  text: 'trackHeader.compositeText',
  sticker: 'trackHeader.compositeSticker',
} as const

/** Whether films, or the preview, show what the track holds; with a single choice nothing is told apart. */
function isChosen(project: MixProject, track: MixTrack, shown: OnShow): boolean {
  if (isFreeTextTrack(track)) return track.clips.length > 0 && textGroupIdOf(track) === shown.textGroupId
  if (track.kind === 'edit') return track.clips.length > 0
  if (!track.voiceGroupId || isOrdinaryVideoTrack(track)) return false
  const groups = new Set(project.tracks.map((other) => other.voiceGroupId))
  return groups.size > 2 && [...shown.voices.values()].includes(track.voiceGroupId)
}

interface HeadsProps {
  editor: Editor
  rows: readonly RowPlace[]
}

export function Heads({ editor, rows }: HeadsProps) {
  const { t } = useI18n()
  const project = useEditorView(editor, (view) => view.state.project)
  const selection = useEditorView(editor, (view) => view.state.selection)
  const targetId = useEditorView(editor, (view) => (view.live?.ghosts.length ? view.live.targetId : undefined))
  const looks = useMemo(() => {
    const shown = onShow(project)
    return new Map(
      project.tracks.map((track) => {
        const name = track.compositeRole
          ? t(COMPOSITE_NAMES[track.compositeRole])
          : (voiceName(project, track, t) ?? localizedTrackName(track, t))
        const isOn = isChosen(project, track, shown) || track.clips.some((clip) => selection.has(clip.id))
        return [track.id, { name, isOn, ...(isFreeTextTrack(track) && textLook(project, track, shown, t)) }]
      }),
    )
  }, [project, selection, t])
  return (
    <div className="timeline-area__heads">
      {rows.map(({ track, top, height }) => {
        const look = looks.get(track.id)
        if (!look) return null
        return (
          <TrackHead
            key={track.id}
            {...{ editor, track, top, height }}
            {...look}
            isOn={look.isOn || targetId === track.id}
          />
        )
      })}
    </div>
  )
}
