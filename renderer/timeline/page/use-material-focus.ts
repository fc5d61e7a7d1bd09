import { useEffect, useRef } from 'react'
import type { MixProject } from '../../../common/records/mix-project'
import { storyboardSlotById } from '../../model/document/lookup'
import { isOrdinaryVideoTrack } from '../../model/document/track-rules'
import type { MaterialFocusRequest } from '../../shell/material-focus'
import { type Editor, useEditorView } from '../state/editor'
import { seekToStart } from '../state/seek'

function findMaterial(project: MixProject, { storyboardClipId, materialId, mediaUrl }: MaterialFocusRequest) {
  const candidates = project.tracks
    .filter(isOrdinaryVideoTrack)
    .flatMap((track) => track.clips)
    .filter((clip) => clip.storyboardClipId === storyboardClipId)
  return (
    candidates.find((clip) => clip.assetId === materialId && clip.mediaUrl === mediaUrl) ??
    candidates.find((clip) => clip.assetId === materialId || clip.mediaUrl === mediaUrl)
  )
}

/** Comes with a new page, whose project may take longer. */
export function useMaterialFocus(editor: Editor, request: MaterialFocusRequest | undefined): void {
  const handled = useRef(0)
  const project = useEditorView(editor, (view) => view.state.project)
  useEffect(() => {
    if (!request || request.requestId === handled.current) return
    const slot = storyboardSlotById(project, request.storyboardClipId)
    if (!slot) return
    handled.current = request.requestId
    const clip = findMaterial(project, request)
    seekToStart(editor, slot)
    editor.selectInView(clip?.id ?? slot.id)
  }, [editor, request, project])
}
