import { Check, GalleryHorizontalEnd, Scissors } from 'lucide-react'
import { type ReactNode, type RefObject, useState } from 'react'
import { useI18n } from '../i18n/locale'
import { MaterialCatalogPicker } from '../library/catalog/material-catalog-picker'
import { Modal, ModalFooter } from '../ui/kit/modal'
import { useEscape } from '../ui/kit/use-escape'
import { useOpeningFocus } from '../ui/kit/use-opening-focus'
import { REMIX_MODE_OPTIONS, type RemixMode, type RemixModeOption } from './remix-modes'
import './remix-mode-choice-dialog.css'

export interface RemixModeChoiceDialogProps {
  open: boolean
  onCancel: () => void
  onChoose: (mode: RemixMode, catalogId: number) => void
  /** Asks for the mode alone and answers project 0. */
  modeOnly?: boolean
}

/** Begins afresh each time it opens. */
export function RemixModeChoiceDialog({ open, ...dialog }: RemixModeChoiceDialogProps) {
  return open ? <OpenRemixModeChoice {...dialog} /> : null
}

function OpenRemixModeChoice({ onCancel, onChoose, modeOnly = false }: Omit<RemixModeChoiceDialogProps, 'open'>) {
  const { t } = useI18n()
  const [mode, setMode] = useState<RemixMode>('pro')
  const [projectId, setProjectId] = useState(0)
  const chosenInput = useOpeningFocus<HTMLInputElement>()
  useEscape(onCancel)
  const title = t('dialog.modeChoice.title')
  return (
    <Modal
      open
      title={title}
      width="560px"
      onClose={onCancel}
      footer={
        <ModalFooter
          cancelLabel={t('common.cancel')}
          confirmLabel={t('dialog.modeChoice.start')}
          confirmDisabled={!modeOnly && projectId <= 0}
          onCancel={onCancel}
          onConfirm={() => onChoose(mode, modeOnly ? 0 : projectId)}
        />
      }
    >
      <div className="remix-mode-choice" role="radiogroup" aria-label={title} data-testid="remix-mode-choice">
        {REMIX_MODE_OPTIONS.map((option) => (
          <ModeCard
            key={option.id}
            option={option}
            selected={option.id === mode}
            onSelect={setMode}
            inputRef={option.id === mode ? chosenInput : undefined}
          />
        ))}
      </div>
      {!modeOnly && (
        <MaterialCatalogPicker
          projectMode
          autoSelectDefault
          className="remix-mode-choice__project"
          addLabel={t('mixCloud.newProject')}
          value={projectId}
          onChange={setProjectId}
        />
      )}
    </Modal>
  )
}

const MODE_ICONS: Record<RemixMode, ReactNode> = {
  pro: <Scissors className="i i-20" />,
  easy: <GalleryHorizontalEnd className="i i-20" />,
}

interface ModeCardProps {
  option: RemixModeOption
  selected: boolean
  onSelect: (mode: RemixMode) => void
  inputRef?: RefObject<HTMLInputElement | null>
}

function ModeCard({
  option: { id, labelKey, descriptionKey, recommended },
  selected,
  onSelect,
  inputRef,
}: ModeCardProps) {
  const { t } = useI18n()
  return (
    <label className="ui-radio-item remix-mode-card" data-testid={`remix-mode-choice-${id}`}>
      <input
        ref={inputRef}
        type="radio"
        name="remix-mode"
        value={id}
        checked={selected}
        onChange={() => onSelect(id)}
      />
      {MODE_ICONS[id]}
      {selected && <Check className="i i-14 remix-mode-card__check" />}
      <strong>
        {t(labelKey)}
        {recommended && <span className="tag tag--run">{t('common.recommended')}</span>}
      </strong>
      <small>{t(descriptionKey)}</small>
    </label>
  )
}
