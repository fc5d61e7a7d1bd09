// Orders of the page, each carried out once. What they change is one step of the history, unless they say otherwise.
import { useEffect, useRef } from 'react'
import type { MixProject } from '../../../common/records/mix-project'
import { setMixSettings } from '../../model/commands/mix-settings'
import { updateBgmSettings } from '../../model/commands/music-settings'
import { applyVideoAdjust, applyVideoTransform } from '../../model/commands/picture'
import { patchTtsMedia, redubVoiceSlot } from '../../model/commands/redub'
import { fitSpeedToSlots } from '../../model/commands/speed-fit'
import { setStickerStyle, setStoryboardTransition } from '../../model/commands/styles'
import {
  deleteSubtitleSegment,
  mergeSubtitleSegment,
  setSubtitleSegmentKeywords,
  setSubtitleSegmentText,
  splitSubtitleSegment,
} from '../../model/commands/subtitle-segments'
import { setSubtitleSettings } from '../../model/commands/subtitle-settings'
import { renameClipText } from '../../model/commands/subtitles'
import { applyVideoSettingsToClips, updateVideoSettings } from '../../model/commands/video-settings'
import { importScriptLines, importTtsLines } from '../../model/commands/voice-import'
import { updateVoiceSettings } from '../../model/commands/voice-settings'
import { secondsToTicks } from '../../model/document/time'
import { arrangeProject } from '../../model/tidy/arrange'
import { applyTextStyle, applyTextStyleToClips } from '../../model/tracks/text-style'
import { storyboardSubtitleRows } from '../../model/variants/subtitle-rows'
import { addMusicToBgmTracks, addStickerToTrackStart } from '../editing/add-materials'
import { selectedPlaces } from '../editing/selected-clips'
import type { Editor } from '../state/editor'
import { replace } from '../state/editor-state'
import { goTo, turnTo } from '../state/seek'
import type { SubtitleEdit, TimelineRequests } from '../timeline-contract'

type Handlers = {
  [Name in keyof TimelineRequests]-?: (editor: Editor, request: NonNullable<TimelineRequests[Name]>) => void
}

const several = (clipId: string, clipIds: readonly string[] | undefined): readonly string[] =>
  clipIds?.length ? clipIds : [clipId]

/** Speaks of a subtitle's text, its keywords and what becomes of it, in this order. */
function editSubtitle(project: MixProject, request: SubtitleEdit): MixProject {
  const { segmentClipId: id, text, segmentKeywords, action, charOffset = 0 } = request
  if (!id) return project
  let edited = project
  if (text !== undefined && !action) edited = setSubtitleSegmentText(edited, id, text)
  if (segmentKeywords) edited = setSubtitleSegmentKeywords(edited, id, segmentKeywords)
  if (action === 'delete') return deleteSubtitleSegment(edited, id)
  if (action === 'merge') return mergeSubtitleSegment(edited, id, text)
  return action === 'split' ? splitSubtitleSegment(edited, id, charOffset, text) : edited
}

/** The subtitle before this one in its shot, else the one behind it. */
function subtitleBeside(project: MixProject, clipId = ''): string | undefined {
  const shot = storyboardSubtitleRows(project).find((row) => row.clipIds.includes(clipId))
  const voiceByVoice = (shot?.segments ?? []).toSorted((a, b) => a.trackIndex - b.trackIndex)
  const place = voiceByVoice.findIndex((segment) => segment.clipId === clipId)
  return (voiceByVoice[place - 1] ?? voiceByVoice[place + 1])?.clipId
}

const HANDLERS: Handlers = {
  speedApplyRequest(editor, { clipIds, mode, options }) {
    const { project, result } = fitSpeedToSlots(editor.project, new Set(clipIds), mode, options)
    if (result.slowed > 0) editor.edit(() => project)
    editor.surroundings.page.onSpeedApplyResult?.(result)
  },
  textClipRenameRequest(editor, { clipId, name }) {
    // Comes with every letter.
    editor.edit((project) => renameClipText(project, clipId, name), `text ${clipId}`)
  },
  textClipStyleRequest(editor, { clipId, clipIds, patch, applyToAll = true }) {
    editor.edit((project) =>
      clipIds && clipIds.length > 1
        ? applyTextStyleToClips(project, clipIds, patch)
        : applyTextStyle(project, clipId, patch, applyToAll),
    )
  },
  stickerStyleRequest(editor, { clipId, patch }) {
    editor.edit((project) => setStickerStyle(project, clipId, patch))
  },
  storyboardTransitionRequest(editor, { clipId, transition }) {
    editor.edit((project) => setStoryboardTransition(project, clipId, transition))
  },
  textClipSelectRequest: (editor, { clipId }) => editor.selectInView(clipId),
  videoClipSelectRequest: (editor, { clipId }) => editor.selectInView(clipId),
  bgmSettingsRequest(editor, { clipId, patch, scope = 'clip' }) {
    const changed = editor.edit((project) => updateBgmSettings(project, clipId, patch, scope))
    if (scope !== 'clip') editor.surroundings.page.onBgmSettingsResult?.(scope, changed)
  },
  voiceSettingsRequest(editor, { clipId, patch, scope = 'clip' }) {
    const changed = editor.edit((project) => updateVoiceSettings(project, clipId, patch, scope))
    if (scope !== 'clip') editor.surroundings.page.onVoiceSettingsResult?.(scope, changed)
  },
  videoSettingsRequest(editor, { clipId, clipIds, patch, scope = 'clip' }) {
    const changed = editor.edit((project) =>
      clipIds?.length
        ? applyVideoSettingsToClips(project, clipIds, patch)
        : updateVideoSettings(project, clipId, patch, scope),
    )
    if (scope !== 'clip') editor.surroundings.page.onVideoSettingsResult?.(scope, changed)
  },
  videoAdjustRequest(editor, { clipId, clipIds, patch, resetKeys }) {
    editor.edit((project) => applyVideoAdjust(project, several(clipId, clipIds), patch, { resetKeys }))
  },
  videoTransformRequest(editor, { clipId, clipIds, patch }) {
    editor.edit((project) => applyVideoTransform(project, several(clipId, clipIds), patch))
  },
  scriptVoiceImportRequest(editor, { rows, mode }) {
    const changed = editor.edit((project) => importScriptLines(project, rows, mode))
    editor.surroundings.page.onScriptVoiceImportResult?.(mode, changed)
  },
  voiceTtsImportRequest(editor, { rows, mode, speed }) {
    const changed = editor.edit((project) => importTtsLines(project, rows, mode, speed))
    editor.surroundings.page.onVoiceTtsImportResult?.(mode, changed)
  },
  voiceRedubRequest(editor, { input }) {
    editor.surroundings.page.onVoiceRedubResult?.(editor.edit((project) => redubVoiceSlot(project, input)))
  },
  voiceTtsMediaPatchRequest(editor, { patches }) {
    editor.surroundings.page.onVoiceTtsMediaPatchResult?.(editor.edit((project) => patchTtsMedia(project, patches)))
  },
  arrangeRequest(editor, { options }) {
    const { project, counts } = arrangeProject(editor.project, options)
    editor.edit(() => project)
    editor.surroundings.page.onArrangeResult?.(counts)
  },
  musicAddRequest: (editor, { material }) => addMusicToBgmTracks(editor, material),
  stickerAddRequest: (editor, { material }) => addStickerToTrackStart(editor, material),
  compositionSettingsRequest(editor, { settings }) {
    editor.edit((project) => setMixSettings(project, settings))
  },
  subtitleEditRequest(editor, request) {
    // How keywords look is a setting, which undo leaves alone.
    const { settings } = request
    if (settings) editor.set(replace(editor.state, setSubtitleSettings(editor.project, settings)))
    const { project: before } = editor
    const hadSelection = selectedPlaces(editor).length > 0
    editor.edit((project) => editSubtitle(project, request))
    if (!hadSelection || selectedPlaces(editor).length > 0) return
    // Without a selected text the panel would close in which the user writes.
    const neighbour = subtitleBeside(before, request.segmentClipId)
    if (neighbour) editor.select([neighbour])
  },
  playheadRequest(editor, { seconds, isSought, shotId }) {
    if (editor.isScrubbing) return
    const tick = secondsToTicks(seconds)
    turnTo(editor, shotId, tick)
    // The preview's own seek bar must not change its length under the hand that comes past the shot.
    if (isSought) goTo(editor, tick, false)
    else editor.playhead.moveTo(tick)
  },
}

const NAMES = Object.keys(HANDLERS) as (keyof TimelineRequests)[]

/** What was asked before the timeline was there has been answered by an earlier one. */
export function useRequests(editor: Editor, requests: TimelineRequests): void {
  const handled = useRef(new Map(NAMES.map((name) => [name, requests[name]?.requestId ?? 0])))
  useEffect(() => {
    for (const name of NAMES) {
      const request = requests[name]
      if (!request || request.requestId <= (handled.current.get(name) ?? 0)) continue
      handled.current.set(name, request.requestId)
      // Each handler takes the request of its own name.
      const handle = HANDLERS[name] as (editor: Editor, request: object) => void
      // The preview's time is no change of the document.
      if (name === 'playheadRequest') handle(editor, request)
      else editor.whenStill(() => handle(editor, request))
    }
  })
}
