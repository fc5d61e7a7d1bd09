import { History } from 'lucide-react'
import { type ReactNode, useEffect, useState } from 'react'
import type { RemixTask, TaskShot } from '../../../../../common/records/remix'
import { useI18n } from '../../../../i18n/locale'
import { Button } from '../../../../ui/kit/button'
import { classNames } from '../../../../ui/kit/class-names'
import { Modal } from '../../../../ui/kit/modal'
import { RadioGroup, RadioGroupItem } from '../../../../ui/kit/radio-group'
import { TextInput } from '../../../../ui/kit/text-fields'
import { useEscape } from '../../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../../ui/kit/use-opening-focus'
import './batch-rewrite-modal.css'
import { CountedTextArea } from './counted-text-area'
import { RewriteCountStepper } from './rewrite-count-stepper'
import {
  type BatchRewriteDraft,
  DEFAULT_REWRITE_COUNT,
  REWRITE_COUNT_MAX,
  REWRITE_COUNT_MIN,
  type RewriteForm,
  readBatchRewriteForm,
  rewriteLimitsOf,
  saveBatchRewriteForm,
  shotIdsInOrder,
} from './rewrite-request'
import { ShotPicker } from './shot-picker'

interface BatchRewriteModalProps {
  shots: readonly TaskShot[]
  /** An earlier request, to be changed and made again. */
  initialDraft?: BatchRewriteDraft
  rewriteLimits: RemixTask['rewriteLimits']
  busy: boolean
  onClose: () => void
  onConfirm: (draft: BatchRewriteDraft) => void
  onOpenHistory?: () => void
}

/** The product is another one each time. */
const firstForm = (draft: BatchRewriteDraft | undefined): RewriteForm => ({
  count: DEFAULT_REWRITE_COUNT,
  otherRequirements: '',
  importMode: 'OVERWRITE',
  ...(draft ?? readBatchRewriteForm()),
  productName: draft?.productName ?? '',
  productIntro: draft?.productIntro ?? '',
})

export function BatchRewriteModal({ shots, initialDraft, busy, onClose, onConfirm, ...rest }: BatchRewriteModalProps) {
  const { t } = useI18n()
  const [form, setForm] = useState(() => firstForm(initialDraft))
  const [shotIds, setShotIds] = useState(() =>
    initialDraft?.shotIds.length ? initialDraft.shotIds : shots.map(({ shotId }) => shotId),
  )
  const { count, productName, productIntro, otherRequirements, importMode } = form
  const change = (fields: Partial<RewriteForm>) => setForm((current) => ({ ...current, ...fields }))
  useEffect(
    () => saveBatchRewriteForm({ count, productName, productIntro, otherRequirements, importMode }),
    [count, productName, productIntro, otherRequirements, importMode],
  )

  const limits = rewriteLimitsOf(rest.rewriteLimits)
  const chosen = shotIdsInOrder(shots, shotIds)
  const isReady = Boolean(productName.trim() && productIntro.trim() && chosen.length) && !busy
  const name = useOpeningFocus<HTMLInputElement>()
  // One key must not throw away what was typed.
  useEscape(onClose, !busy && !productName && !productIntro)
  const confirm = () =>
    onConfirm({
      ...form,
      productName: productName.trim(),
      productIntro: productIntro.trim(),
      otherRequirements: otherRequirements.trim(),
      shotIds: chosen,
    })
  return (
    <Modal
      open
      width="560px"
      title={t('batchRewrite.title')}
      testId="batch-rewrite-modal"
      closeTestId="batch-rewrite-close"
      closeOnBackdrop={false}
      closable={!busy}
      onClose={onClose}
      headerEnd={
        rest.onOpenHistory && (
          <Button
            variant="secondary"
            size="sm"
            disabled={busy}
            data-testid="batch-rewrite-history"
            onClick={rest.onOpenHistory}
          >
            <History className="i i-14" />
            {t('batchRewrite.history')}
          </Button>
        )
      }
      footer={
        <>
          <Button variant="secondary" disabled={busy} onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button busy={busy} disabled={!isReady} data-testid="batch-rewrite-confirm" onClick={confirm}>
            {t(busy ? 'batchRewrite.submitting' : 'batchRewrite.start')}
          </Button>
        </>
      }
    >
      <div className="batch-rewrite">
        <Row label={t('batchRewrite.originalText')}>
          <RadioGroup
            orientation="horizontal"
            value={importMode}
            disabled={busy}
            aria-label={t('batchRewrite.originalText')}
            data-testid="batch-rewrite-import-mode"
            onValueChange={(mode: RewriteForm['importMode']) => change({ importMode: mode })}
          >
            <RadioGroupItem value="APPEND" label={t('batchRewrite.keep')} />
            <RadioGroupItem value="OVERWRITE" label={t('batchRewrite.discard')} />
          </RadioGroup>
        </Row>
        <Row label={t('batchRewrite.count')}>
          <RewriteCountStepper
            value={count}
            min={REWRITE_COUNT_MIN}
            max={REWRITE_COUNT_MAX}
            disabled={busy}
            onChange={(changed) => change({ count: changed })}
          />
        </Row>
        <Row label={t('batchRewrite.pickShotsLabel')}>
          <ShotPicker
            shots={shots}
            chosen={shotIds}
            onChange={setShotIds}
            disabled={busy}
            emptyText={t('batchRewrite.noScript')}
            className="batch-rewrite__shots"
            data-testid="batch-rewrite-shot"
          />
        </Row>
        <Row label={t('batchRewrite.productName')}>
          <TextInput
            ref={name}
            fullWidth
            value={productName}
            maxLength={limits.productName}
            disabled={busy}
            placeholder={t('batchRewrite.productNamePlaceholder')}
            aria-label={t('batchRewrite.productName')}
            data-testid="batch-rewrite-product-name"
            onChange={(event) => change({ productName: event.target.value })}
          />
        </Row>
        <Row label={t('batchRewrite.productIntro')} isTall>
          <CountedTextArea
            rows={7}
            value={productIntro}
            maxLength={limits.productIntro}
            disabled={busy}
            placeholder={t('batchRewrite.productIntroPlaceholder')}
            aria-label={t('batchRewrite.productIntro')}
            data-testid="batch-rewrite-product-intro"
            onChange={(event) => change({ productIntro: event.target.value })}
          />
        </Row>
        <Row label={t('batchRewrite.otherRequirements')} isTall>
          <CountedTextArea
            rows={3}
            value={otherRequirements}
            maxLength={limits.otherRequirements}
            disabled={busy}
            aria-label={t('batchRewrite.otherRequirements')}
            data-testid="batch-rewrite-other-requirements"
            onChange={(event) => change({ otherRequirements: event.target.value })}
          />
        </Row>
      </div>
    </Modal>
  )
}

const Row = ({ label, isTall, children }: { label: string; isTall?: boolean; children: ReactNode }) => (
  <div className={classNames('batch-rewrite__row', isTall && 'batch-rewrite__row--tall')}>
    <span>{label}</span>
    {children}
  </div>
)
