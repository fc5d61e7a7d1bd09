import { type CSSProperties, memo, useState } from 'react'
import { mixSettingsOf } from '../../../model/document/mix-settings'
import { withKeywordStyleDefaults } from '../../../model/document/subtitle-settings'
import { useStore } from '../../../ui/store'
import { MusicInspector } from '../inspectors/sound/music-inspector'
import { VoiceInspector } from '../inspectors/sound/voice-inspector'
import { KeywordStyleDialog } from '../inspectors/subtitle/keyword-style-dialog'
import { VideoInspector } from '../inspectors/video/video-inspector'
import type { ReadingDesk } from '../reading/reading-desk'
import type { ScriptRow } from '../script/script-rows'
import type { EditorSession } from '../session/editor-session'
import { oneStepDrags } from '../session/one-step-drags'
import { GlobalSettingsCard } from '../settings/global-settings-card'
import type { SpeedFitScope } from '../speed-fit/speed-fit-targets'
import './right-card.css'
import { TextInspector } from './text-inspector'

interface RightCardProps {
  session: EditorSession
  desk: ReadingDesk
  rows: readonly ScriptRow[]
  onOneClickSpeed: (scope: SpeedFitScope) => void
  style: CSSProperties
}

/** Edits what is selected, or the whole timeline. */
export const RightCard = memo(function RightCard(props: RightCardProps) {
  const { session, desk, rows, onOneClickSpeed, style } = props
  const inspector = useStore(session.selection, (state) => state.inspector)
  // Stays open when the selection changes below it.
  const [isKeywordStyleOpen, setKeywordStyleOpen] = useState(false)
  return (
    <>
      {isKeywordStyleOpen && <KeywordStyle session={session} onClose={() => setKeywordStyleOpen(false)} />}
      {inspector ? (
        <section
          className="mix-right-card"
          style={style}
          data-testid={inspector === 'text' ? 'mix-inspector-host' : undefined}
          onPointerDownCapture={oneStepDrags(session.orders)}
        >
          {inspector === 'text' && (
            <TextInspector
              session={session}
              desk={desk}
              rows={rows}
              onOpenKeywordStyle={() => setKeywordStyleOpen(true)}
            />
          )}
          {inspector === 'video' && <VideoInspector session={session} onOneClickSpeed={onOneClickSpeed} />}
          {inspector === 'music' && <MusicInspector session={session} />}
          {inspector === 'voice' && <VoiceInspector session={session} />}
        </section>
      ) : (
        <TimelineSettings session={session} style={style} />
      )}
    </>
  )
})

function KeywordStyle({ session, onClose }: { session: EditorSession; onClose: () => void }) {
  const settings = useStore(session.shown, ({ snapshot }) => snapshot?.project.subtitleSettings)
  return (
    <KeywordStyleDialog
      open
      value={withKeywordStyleDefaults(settings?.keywordStyle)}
      onChange={(keywordStyle) => session.orders.send('subtitleEditRequest', { settings: { keywordStyle } })}
      onClose={onClose}
    />
  )
}

function TimelineSettings({ session, style }: Pick<RightCardProps, 'session' | 'style'>) {
  const settings = useStore(session.shown, ({ snapshot }) => snapshot?.project.mixSettings)
  return (
    <GlobalSettingsCard
      style={style}
      settings={mixSettingsOf({ mixSettings: settings })}
      onChange={(settings) => session.orders.send('compositionSettingsRequest', { settings })}
    />
  )
}
