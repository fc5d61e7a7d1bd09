import { memo, useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import { subtitleSettingsOf } from '../../../model/document/subtitle-settings'
import { resolveKeywordStyle } from '../../../model/text/keyword-paint'
import { MixPreviewPanel } from '../../../playback/preview-panel/mix-preview-panel'
import { useStore } from '../../../ui/store'
import { PreviewCardHeader } from '../layout/preview-card-header'
import { PreviewLayoutControls } from '../layout/preview-layout-controls'
import type { PreviewPlacement } from '../layout/preview-placement'
import type { PageLayout } from '../layout/use-page-layout'
import type { EditorSession } from '../session/editor-session'
import { previewEdits, selectedVideoFrame } from '../session/preview-edits'
import { previewTransitions } from '../session/preview-transitions'

export interface PreviewHostProps {
  session: EditorSession
  layout: Pick<PageLayout, 'placement' | 'mode' | 'areControlsCollapsed' | 'handles'>
  isDragged: boolean
  canvasRatio: string
  onCanvasRatioChange: (ratio: string) => void
  onVideoLoadingChange: (isLoading: boolean) => void
}

export const PreviewHost = memo(function PreviewHost(props: PreviewHostProps) {
  const { layout, isDragged } = props
  const { t } = useI18n()
  const { placement, mode, areControlsCollapsed, handles } = layout
  const { left, top, width, height, headerHeight } = placement
  const isFloating = mode === 'floating'
  return (
    <>
      {isFloating && <div className="mix-preview-shadow" style={{ left, top, width, height }} />}
      <PreviewCardHeader
        title={t('mixEdit.preview.title')}
        style={{ left, top, width, height: headerHeight }}
        draggable={isFloating}
        dragging={isDragged}
        onDragPointerDown={handles.dragPreview}
      >
        <PreviewLayoutControls
          mode={mode}
          collapsed={areControlsCollapsed}
          onToggleCollapsed={handles.toggleControls}
          onDockLeft={() => handles.place('left')}
          onHalf={() => handles.place('half')}
          onFull={() => handles.place('full')}
          onFloat={() => handles.place('floating')}
        />
      </PreviewCardHeader>
      <Preview {...props} placement={placement} isFloating={isFloating} />
    </>
  )
})

type PreviewProps = Omit<PreviewHostProps, 'isDragged'> & { placement: PreviewPlacement; isFloating: boolean }

function Preview({ session, layout, placement, isFloating, ...props }: PreviewProps) {
  const { playback, selection, shown } = session
  const { mode, material, playhead, seekRequest, toggles } = useStore(playback, (state) => state)
  const selected = useStore(selection, (state) => state)
  const snapshot = useStore(shown, (state) => state.snapshot)
  const project = snapshot?.project
  const edits = useMemo(() => previewEdits(session), [session])
  const transitions = useMemo(() => previewTransitions(project), [project])
  const frame = useMemo(() => selectedVideoFrame(project, selected), [project, selected])
  const keywordPaint = useMemo(() => {
    const settings = project && subtitleSettingsOf(project)
    return settings?.mode === 'keyword' ? resolveKeywordStyle(settings.keywordStyle) : undefined
  }, [project])
  const { left, top, width, height, headerHeight } = placement
  const layoutFrame = useMemo(
    () => ({ left, top: top + headerHeight, width, height: Math.max(0, height - headerHeight) }),
    [left, top, width, height, headerHeight],
  )
  return (
    <MixPreviewPanel
      {...edits}
      playbackMode={mode}
      video={material ?? null}
      seekRequest={seekRequest}
      timelineTime={playhead}
      playbackToggleRequest={toggles}
      onCurrentTimeChange={playback.reportMaterialTime}
      onTimelineTimeChange={playback.reportTime}
      onTimelineSeek={playback.goTo}
      timelineDuration={snapshot?.duration}
      timelineFrameRate={snapshot?.frameRate}
      timelineLoopStart={snapshot?.playbackLoopStart}
      bgmClips={snapshot?.bgmClips}
      activeBgmTrackId={snapshot?.activeBgmTrackId}
      timelineVoiceClips={snapshot?.voiceClips}
      timelineVideoClips={snapshot?.videoClips}
      timelineCompositeVideoClips={snapshot?.compositeVideoClips}
      timelineTextClips={snapshot?.textClips}
      timelineStickerClips={snapshot?.stickerClips}
      activeTimelineVideoClipId={snapshot?.activeVideoClipId}
      playbackVideoClipIds={snapshot?.playbackVideoClipIds}
      timelineTransitions={transitions}
      subtitleKeywordPaint={keywordPaint}
      selectedVideoFrame={frame}
      selectedTimelineTextClipId={selected.inspector === 'text' ? selected.clip?.id : undefined}
      onVideoLoadingChange={props.onVideoLoadingChange}
      canvasRatio={props.canvasRatio}
      onCanvasRatioChange={props.onCanvasRatioChange}
      layoutFrame={layoutFrame}
      floating={isFloating}
    />
  )
}
