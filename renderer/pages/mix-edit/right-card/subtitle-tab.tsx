import { useMemo, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { subtitleSettingsOf } from '../../../model/document/subtitle-settings'
import { segmentAtTime, storyboardSubtitleRows } from '../../../model/variants/subtitle-rows'
import { useStore } from '../../../ui/store'
import { useLatest } from '../../../ui/use-latest'
import { SubtitlePanel } from '../inspectors/subtitle/subtitle-panel'
import type { EditorSession } from '../session/editor-session'
import { subtitleActions } from './subtitle-actions'

/** The subtitles of all shots, and the shot that is edited: the one under the playhead. */
export function useSubtitles(session: EditorSession) {
  const { t } = useI18n()
  const project = useStore(session.shown, ({ snapshot }) => snapshot?.project)
  const rows = useMemo(() => storyboardSubtitleRows(project, t), [project, t])
  const [chosenId, setChosenId] = useState<string>()
  const underPlayhead = useStore(session.playback, ({ playhead }) => segmentAtTime(rows, playhead))
  const active = underPlayhead ?? rows.find((row) => row.storyboardClipId === chosenId) ?? rows[0]
  const latest = useLatest(active)
  const actions = useMemo(() => subtitleActions(session, () => latest.current), [session, latest])
  return {
    rows,
    active,
    actions,
    settings: subtitleSettingsOf(project ?? {}),
    choose(slotId: string) {
      setChosenId(slotId)
      session.goToSlot(slotId)
    },
  }
}

export function SubtitleTab({ subtitles }: { subtitles: ReturnType<typeof useSubtitles> }) {
  const { rows, active, actions, settings, choose } = subtitles
  return (
    <SubtitlePanel
      rows={rows}
      mode={settings.mode}
      keywordStyle={settings.keywordStyle}
      activeStoryboardId={active?.storyboardClipId}
      onActiveStoryboardChange={choose}
      onModeChange={actions.onModeChange}
      onSegmentTextCommit={actions.onSegmentTextCommit}
      onToggleKeyword={actions.onToggleKeyword}
      onDeleteSegment={actions.onDeleteSegment}
      onMergeSegment={actions.onMergeSegment}
      onSplitSegment={actions.onSplitSegment}
    />
  )
}
