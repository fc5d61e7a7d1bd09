import { CircleX, Maximize2, Sparkles, TriangleAlert } from 'lucide-react'
import { useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button, IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { AiImageConfirmDialog } from '../ai-image-confirm-dialog'
import type { ImageReplaceFormState, Remark } from '../form-cache'
import { DemandExpandModal } from './demand-expand-modal'
import './demand-panel.css'
import { MentionPromptEditor } from './mention-prompt-editor'
import { type Mention, pictureName, toShownPrompt } from './mention-query'
import { activeReference, hasAllImages, hasPrompts, replaceForm } from './replace-images'
import { useHelpWrite } from './use-help-write'
import { useRevealActive } from './use-reveal-active'

/** Without a reference image the text waits for the first one. */
function writeDemand(id: string | undefined, text: string): void {
  const { prompts, remarks } = replaceForm.state
  if (id) {
    const others = Object.fromEntries(Object.entries(remarks).filter(([key]) => key !== id))
    replaceForm.set({ prompts: { ...prompts, [id]: text }, remarks: others })
  } else replaceForm.set({ pendingPrompt: text })
}

export interface DemandPanelProps {
  state: ImageReplaceFormState
  mentions: readonly Mention[]
}

/** What to do with each reference image. */
export function DemandPanel({ state, mentions }: DemandPanelProps) {
  const { t } = useI18n()
  const [isExpanded, setExpanded] = useState(false)
  const { referenceImages, helpWrite, prompts, pendingPrompt, remarks, activeMention } = state
  const active = activeReference(state)
  const isWriting = active !== undefined && (helpWrite?.writing.includes(active.id) ?? false)
  const remark = active && remarks[active.id]
  const tab = t('aiImage.referenceNumber', { n: active ? referenceImages.indexOf(active) + 1 : 1 })
  const text = active ? (prompts[active.id] ?? '') : pendingPrompt
  return (
    <section className="demand" aria-label={t('aiImage.demand')}>
      <header>
        <h3>{t('aiImage.demand')}</h3>
        <HelpWriteButton state={state} />
      </header>
      {referenceImages.length > 0 && <ReferenceTabs state={state} activeId={active?.id} />}
      <div className="demand__text">
        <MentionPromptEditor
          // Each text has an undo of its own.
          key={active?.id}
          className="demand__editor"
          value={text}
          onChange={(next) => writeDemand(active?.id, next)}
          mentions={mentions}
          activeNumber={activeMention}
          onMentionClick={(number) => replaceForm.set({ activeMention: number })}
          disabled={isWriting}
        />
        {isWriting && (
          <span className="demand__writing" role="status" aria-label={t('aiImage.helpWriting')}>
            <DotsSpinner />
          </span>
        )}
        {active && (
          <IconButton
            className="demand__expand"
            label={t('aiImage.expandDemand')}
            disabled={isWriting}
            onClick={() => setExpanded(true)}
          >
            <Maximize2 className="i" />
          </IconButton>
        )}
      </div>
      {remark && <RemarkLine {...remark} />}
      {isExpanded && active && (
        <DemandExpandModal
          tab={tab}
          reference={active}
          mentions={mentions}
          text={text}
          onClose={() => setExpanded(false)}
          onConfirm={(next) => {
            writeDemand(active.id, next)
            setExpanded(false)
          }}
        />
      )}
    </section>
  )
}

function RemarkLine({ message, text, isWarning }: Remark) {
  const { t, fromChinese } = useI18n()
  const Icon = isWarning ? TriangleAlert : CircleX
  const examples = [2, 3].map(pictureName).join(t('common.commaSep'))
  return (
    <span className={classNames('field__error demand__remark', isWarning && 'is-warning')} role="alert">
      <Icon className="i i-14" />
      {message ? t(message, { text: toShownPrompt(text), examples }) : fromChinese(text)}
    </span>
  )
}

function ReferenceTabs({ state, activeId }: { state: ImageReplaceFormState; activeId: string | undefined }) {
  const { t } = useI18n()
  const bar = useRef<HTMLDivElement>(null)
  useRevealActive(bar, activeId)
  return (
    <div ref={bar} className="demand__tabs" role="tablist" aria-label={t('aiImage.demandTabs')}>
      {state.referenceImages.map(({ id }, index) => {
        const label = t('aiImage.referenceNumber', { n: index + 1 })
        const isActive = id === activeId
        return (
          <button
            key={id}
            type="button"
            role="tab"
            className={isActive ? 'is-active' : undefined}
            data-active={isActive || undefined}
            aria-selected={isActive}
            title={t('aiImage.demandOf', { tab: label })}
            onClick={() => replaceForm.set({ activeId: id, activeMention: 0 })}
          >
            {state.helpWrite?.writing.includes(id) && <DotsSpinner />}
            {state.remarks[id] && !isActive && <TriangleAlert className="i i-12" />}
            {label}
          </button>
        )
      })}
    </div>
  )
}

function HelpWriteButton({ state }: { state: ImageReplaceFormState }) {
  const { t } = useI18n()
  const runAiHelpWrite = useHelpWrite()
  const [isAsking, setAsking] = useState(false)
  const { helpWrite, referenceImages } = state
  const canStart = hasAllImages(state) && !helpWrite
  const tip = () => {
    if (!referenceImages.length) return t('aiImage.tip.needReference')
    if (helpWrite) return t('aiImage.helpWriting')
    return t(canStart ? 'aiImage.tip.helpWrite' : 'aiImage.tip.needReplacement')
  }
  return (
    <>
      <Button
        variant="soft"
        size="sm"
        className="num"
        busy={helpWrite !== null}
        disabled={!canStart}
        title={tip()}
        onClick={() => (hasPrompts(state) ? setAsking(true) : void runAiHelpWrite())}
      >
        {!helpWrite && <Sparkles className="i i-14" />}
        {helpWrite
          ? t('aiImage.helpWriteProgress', { done: helpWrite.total - helpWrite.writing.length, total: helpWrite.total })
          : t('aiImage.helpWrite')}
      </Button>
      {isAsking && (
        <AiImageConfirmDialog
          title={t('aiImage.overwriteTitle')}
          description={t('aiImage.overwriteText')}
          confirmLabel={t('aiImage.continue')}
          onCancel={() => setAsking(false)}
          onConfirm={() => {
            setAsking(false)
            void runAiHelpWrite()
          }}
        />
      )}
    </>
  )
}
