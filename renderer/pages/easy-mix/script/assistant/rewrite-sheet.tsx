/*
 * Lets the user set up a rewrite: the count, the shots and the product it is about. The parent
 * owns the form and the fields write back through onChange, so nothing typed is held here.
 * Submitting is possible once product name and introduction are filled and the parent has not
 * disabled it. It starts the rewrite and then reports that it has started.
 */
import type { Dispatch, SetStateAction } from 'react'
import type { TaskShot } from '../../../../../common/records/remix'
import { useI18n } from '../../../../i18n/locale'
import { TextArea, TextInput } from '../../../../ui/kit/text-fields'
import { useOpeningFocus } from '../../../../ui/kit/use-opening-focus'
import { RewriteCountStepper } from '../rewrite/rewrite-count-stepper'
import { REWRITE_COUNT_MAX, REWRITE_COUNT_MIN } from '../rewrite/rewrite-request'
import { ShotPicker } from '../rewrite/shot-picker'
import { CHAT_REWRITE_LIMITS, type ChatRewriteForm } from './rewrite-in-chat'
import { Sheet, type SheetActions, SheetField } from './sheet'

interface RewriteSheetProps extends SheetActions {
  filled: ChatRewriteForm
  /**
   * Takes a function as well as a value, because the fields pass functions that build on the
   * current form.
   */
  onChange: Dispatch<SetStateAction<ChatRewriteForm>>
  start: () => void
  shots: readonly TaskShot[]
}

/**
 * onStarted is taken out because the submit handler calls it. The other actions go on to the
 * sheet, where disabled is then replaced by a stricter value.
 */
export function RewriteSheet({ filled, onChange, start, onStarted, shots, ...actions }: RewriteSheetProps) {
  const { rewriteForm, selectedIds } = filled
  const { t } = useI18n()
  const first = useOpeningFocus<HTMLInputElement>()
  // Merges into the newest state and not into the props of this render, so two changes before the
  // next render are both kept.
  const change = (fields: Partial<ChatRewriteForm['rewriteForm']>) =>
    onChange((current) => ({ ...current, rewriteForm: { ...current.rewriteForm, ...fields } }))
  // Ties value, limit and change of a text field to one name, which must be a key of both the form
  // and the limits.
  const textProps = (field: keyof typeof CHAT_REWRITE_LIMITS) => ({
    value: rewriteForm[field],
    maxLength: CHAT_REWRITE_LIMITS[field],
    onChange: (event: { target: { value: string } }) => change({ [field]: event.target.value }),
  })
  // Length and maxLength both count UTF-16 units, so the counter agrees with the limit; an emoji
  // such as 😀 uses up two.
  const used = (field: keyof typeof CHAT_REWRITE_LIMITS) =>
    [rewriteForm[field].length, CHAT_REWRITE_LIMITS[field]] as const
  // Blanks alone do not count as filled. An incomplete form disables the sheet but keeps the usual
  // label; only the parent's disabled changes it to the generating text.
  const isReady = rewriteForm.productName.trim() !== '' && rewriteForm.productIntro.trim() !== ''
  // Looks at all shots and not just the chosen ones, so the note appears only when no shot has a
  // written line.
  const hasText = shots.some(({ rewriteTexts }) => rewriteTexts.some((line) => line.trim()))
  return (
    <Sheet
      {...actions}
      disabled={actions.disabled || !isReady}
      title={t('scriptAssistant.rewriteTitle')}
      hint={t('scriptAssistant.rewriteSubtitle')}
      closeLabel={t('scriptAssistant.rewriteClose')}
      submitLabel={t(actions.disabled ? 'scriptAssistant.generating' : 'scriptAssistant.generate')}
      onSubmit={() => {
        // Returns nothing to wait for, so onStarted follows at once and does not mean that rows
        // have arrived.
        start()
        onStarted()
      }}
    >
      <SheetField label={t('batchRewrite.count')}>
        <RewriteCountStepper
          value={rewriteForm.count}
          min={REWRITE_COUNT_MIN}
          max={REWRITE_COUNT_MAX}
          onChange={(count) => change({ count })}
        />
      </SheetField>
      <SheetField label={t('batchRewrite.pickShotsLabel')}>
        <ShotPicker
          shots={shots}
          chosen={selectedIds}
          onChange={(ids) => onChange((current) => ({ ...current, selectedIds: ids }))}
          emptyText={t('scriptAssistant.emptyShot')}
          className="w-full"
        />
      </SheetField>
      {!hasText && <p className="script-sheet__note">{t('scriptAssistant.emptyScript')}</p>}
      <SheetField label={t('batchRewrite.productName')} required used={used('productName')}>
        <TextInput
          ref={first}
          fullWidth
          placeholder={t('batchRewrite.productNamePlaceholder')}
          {...textProps('productName')}
        />
      </SheetField>
      <SheetField label={t('batchRewrite.productIntro')} required used={used('productIntro')}>
        <TextArea rows={6} placeholder={t('batchRewrite.productIntroPlaceholder')} {...textProps('productIntro')} />
      </SheetField>
      <SheetField label={t('batchRewrite.otherRequirements')} used={used('otherRequirements')}>
        <TextArea
          rows={3}
          placeholder={t('scriptAssistant.requirementsPlaceholder')}
          {...textProps('otherRequirements')}
        />
      </SheetField>
    </Sheet>
  )
}
