import { useEffect, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { Modal } from '../../ui/kit/modal'
import { useEscape } from '../../ui/kit/use-escape'
import { MaterialCatalogPicker } from '../catalog/material-catalog-picker'
import { readAssetPickerProject, saveAssetPickerProject } from './picker-memory'
import './target-project-dialog.css'

export interface TargetProjectDialogProps {
  /** Under this key the last project is remembered, also for choosing materials. */
  projectKey: string
  /** Goes before the remembered one. */
  initialProject?: number
  heading?: string
  confirmLabel: string
  width?: string
  onProjectChange?: (projectId: number) => void
  onClose: () => void
  onConfirm: (projectId: number) => void
}

/** Nothing is generated before it is known for which project. */
export function TargetProjectDialog(props: TargetProjectDialogProps) {
  const { projectKey, initialProject, heading, confirmLabel, width = '420px', onClose } = props
  const { t } = useI18n()
  const [projectId, setProjectId] = useState(initialProject || readAssetPickerProject(projectKey))
  /** The remembered project can be gone, or another account's. */
  const [knownIds, setKnownIds] = useState<readonly number[]>([])
  const isKnown = knownIds.includes(projectId)
  useEscape(onClose)

  // Mostly the project is right, and one more press of Enter is all there is to do.
  const confirm = useRef<HTMLButtonElement>(null)
  const hadFocus = useRef(false)
  useEffect(() => {
    if (!isKnown || hadFocus.current) return
    hadFocus.current = true
    confirm.current?.focus()
  }, [isKnown])

  const label = t('aiImage.confirm.project')
  return (
    <Modal
      open
      hideHeader
      width={width}
      className="is-raised"
      title={heading ?? label}
      onClose={onClose}
      footer={
        <div className="ui-modal__actions">
          <Button variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button
            ref={confirm}
            disabled={!isKnown}
            onClick={() => {
              onClose()
              props.onConfirm(projectId)
            }}
          >
            {confirmLabel}
          </Button>
        </div>
      }
    >
      <div className="target-project">
        {heading && <h2 className="ui-modal__title">{heading}</h2>}
        <span className="field__label">{label}</span>
        <MaterialCatalogPicker
          projectMode
          autoSelectDefault
          compactLayout="inline"
          showItemMenu={false}
          addLabel={t('mixCloud.newProject')}
          value={projectId}
          onCatalogsChange={(catalogs) => setKnownIds(catalogs.map(({ id }) => id))}
          onChange={(id) => {
            setProjectId(id)
            saveAssetPickerProject(projectKey, id)
            props.onProjectChange?.(id)
          }}
        />
      </div>
    </Modal>
  )
}
