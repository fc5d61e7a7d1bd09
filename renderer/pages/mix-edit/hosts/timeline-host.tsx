import { type CSSProperties, memo, useEffect } from 'react'
import type { MaterialFocusRequest } from '../../../shell/material-focus'
import type { TimelineEditorProps, TimelineResultCallbacks } from '../../../timeline/timeline-contract'
import { TimelineEditor } from '../../../timeline/timeline-editor'
import { useStore } from '../../../ui/store'
import type { OpenTimeline } from '../document/open-timeline'
import type { EditorSession } from '../session/editor-session'

export interface TimelineHostProps {
  session: EditorSession
  /** Nothing for a page without a task: it begins empty and is never saved. */
  timeline?: OpenTimeline
  pageKey: string
  materialFocusRequest?: MaterialFocusRequest
  callbacks: TimelineResultCallbacks & Pick<TimelineEditorProps, 'onTimelineStateChange' | 'onArrange'>
  style: CSSProperties
}

/** The timeline with the orders of the page. Drawn again for those alone, not with the page. */
export const TimelineHost = memo(function TimelineHost(props: TimelineHostProps) {
  const { session, timeline, pageKey, materialFocusRequest, callbacks, style } = props
  const { orders, playback, selection } = session
  const requests = useStore(orders, (state) => state)
  const materialId = useStore(playback, ({ material }) => material?.id)
  const materialTime = useStore(playback, ({ mode, materialTime }) => (mode === 'library' ? materialTime : 0))
  const hasVideos = useStore(session.shown, ({ snapshot }) => !!snapshot?.videoClips.length)
  useEffect(() => orders.attach(), [orders])
  useEffect(() => orders.seen(requests), [orders, requests])
  return (
    <div className="mix-edit-page__timeline" style={style} data-testid="interactive-timeline-host">
      <TimelineEditor
        {...selection.callbacks}
        {...callbacks}
        {...requests}
        initialProject={timeline?.project}
        activityPageKey={pageKey}
        materialFocusRequest={materialFocusRequest}
        activeMediaId={materialId}
        mediaCurrentTime={hasVideos ? undefined : materialTime}
        onRequestReadPanel={selection.readClip}
        onSelectMedia={playback.showTimeline}
        onSeekMedia={playback.seek}
        onTogglePlayback={playback.toggle}
        onInteractStart={playback.touch}
        onRegisterPlayheadSink={playback.registerSink}
      />
    </div>
  )
})
