import { type ReactNode, useMemo, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { findClip } from '../../../model/document/lookup'
import { isFreeTextTrack } from '../../../model/document/track-rules'
import { useStore } from '../../../ui/store'
import { MixConfirmDialog } from '../dialogs/mix-confirm-dialog'
import { InspectorPlaceholder, InspectorShell } from '../inspectors/inspector-shell'
import type { InspectorTab } from '../inspectors/inspector-tabs'
import { SubtitlePanelFooter } from '../inspectors/subtitle/subtitle-panel'
import { TextSettingsPanel } from '../inspectors/text/text-settings-panel'
import type { ReadingDesk } from '../reading/reading-desk'
import type { ScriptRow } from '../script/script-rows'
import type { EditorSession } from '../session/editor-session'
import { ReadFooter, ReadTab } from './read-tab'
import { SubtitleTab, useSubtitles } from './subtitle-tab'
import { textActions } from './text-actions'

export interface TextInspectorProps {
  session: EditorSession
  desk: ReadingDesk
  rows: readonly ScriptRow[]
  onOpenKeywordStyle: () => void
}

const FREE_TEXT_TABS: readonly InspectorTab[] = ['text']

/** Everything about texts: their look, their voice, and the subtitles of each shot. */
export function TextInspector({ session, desk, rows, onOpenKeywordStyle }: TextInspectorProps) {
  const { t } = useI18n()
  const { selection } = session
  const { clip: selected, textTab, textSubTab, readMode, appliesToAll } = useStore(selection, (state) => state)
  const project = useStore(session.shown, ({ snapshot }) => snapshot?.project)
  const place = project && findClip(project, selected?.id)
  const clip = place?.clip ?? selected
  const isFree = !!place && isFreeTextTrack(place.track)
  const tab = isFree ? 'text' : textTab
  const actions = useMemo(() => textActions(session), [session])
  const subtitles = useSubtitles(session)
  const [isAsking, setAsking] = useState(false)

  const panels: Record<InspectorTab, () => ReactNode> = {
    subtitle: () => <SubtitleTab subtitles={subtitles} />,
    text: () => (
      <TextSettingsPanel
        initialText={clip?.name}
        textKey={clip?.id}
        initialStyle={clip?.textStyle}
        textSubTab={isFree ? 'basic' : textSubTab}
        applyToAllText={appliesToAll}
        onApplyToAllTextChange={(applies) => (applies ? setAsking(true) : selection.applyToAll(false))}
        onTextChange={actions.onTextChange}
        onTextBlur={desk.readings.followText}
        onStyleChange={actions.onStyleChange}
      />
    ),
    read: () => <ReadTab desk={desk} clipId={selected?.id} />,
    animation: () => <InspectorPlaceholder title={t('mixEdit.inspector.animation')} />,
    tracking: () => <InspectorPlaceholder title={t('mixEdit.inspector.tracking')} />,
    digitalHuman: () => <InspectorPlaceholder title={t('mixEdit.inspector.digitalHuman')} />,
  }

  const footer = () => {
    if (tab === 'read') return <ReadFooter desk={desk} mode={readMode} text={clip?.name ?? ''} rows={rows} />
    if (tab !== 'subtitle' || subtitles.settings.mode !== 'keyword') return undefined
    return (
      <SubtitlePanelFooter
        mode={subtitles.settings.mode}
        disabled={!subtitles.active?.segments.length}
        onOpenKeywordStyle={onOpenKeywordStyle}
        onClearKeywords={subtitles.actions.onClearKeywords}
      />
    )
  }
  const spreadStyle = () => {
    setAsking(false)
    selection.applyToAll(true)
    actions.spreadStyle()
  }
  return (
    <>
      <InspectorShell
        primaryTab={tab}
        onPrimaryTabChange={(next) => selection.set({ textTab: next })}
        textSubTab={textSubTab}
        onTextSubTabChange={(next) => selection.set({ textSubTab: next })}
        primaryTabs={isFree ? FREE_TEXT_TABS : undefined}
        showTextSubTabs={!isFree}
        renderPrimaryPanel={(shown) => panels[shown]()}
        footer={footer()}
      />
      <MixConfirmDialog
        open={isAsking}
        testId="mix-apply-all-confirm"
        description={t('mixEdit.confirm.description')}
        onCancel={() => setAsking(false)}
        onConfirm={spreadStyle}
      />
    </>
  )
}
