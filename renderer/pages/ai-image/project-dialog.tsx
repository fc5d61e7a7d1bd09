import { useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { readAssetPickerProject, saveAssetPickerProject } from '../../library/asset-picker/picker-memory'
import { MaterialCatalogPicker } from '../../library/catalog/material-catalog-picker'
import { Modal, ModalFooter } from '../../ui/kit/modal'
import { useEscape } from '../../ui/kit/use-escape'
import './project-dialog.css'
import type { AiImageSubmitRequest } from './submit-request'

export interface ProjectDialogProps {
  request: AiImageSubmitRequest
  onClose: () => void
}

/** Nothing is generated before it is known for which project. The last one is remembered, also for choosing pictures. */
export function ProjectDialog({ request, onClose }: ProjectDialogProps) {
  const { t } = useI18n()
  const memoryKey = `ai-image:${request.genType}`
  const [projectId, setProjectId] = useState(() => readAssetPickerProject(memoryKey))
  /** The remembered project can be gone, or another account's. */
  const [knownIds, setKnownIds] = useState<readonly number[]>([])
  useEscape(onClose)
  return (
    <Modal
      open
      width="420px"
      className="is-raised"
      hideHeader
      title={t('aiImage.confirm.project')}
      onClose={onClose}
      footer={
        <ModalFooter
          confirmLabel={t('aiImage.confirm.start')}
          confirmDisabled={!knownIds.includes(projectId)}
          onCancel={onClose}
          onConfirm={() => {
            onClose()
            void request.submit(projectId)
          }}
        />
      }
    >
      <p className="project-dialog__label field__label">{t('aiImage.confirm.project')}</p>
      <MaterialCatalogPicker
        projectMode
        autoSelectDefault
        variant="compact"
        compactLayout="inline"
        showItemMenu={false}
        addLabel={t('mixCloud.newProject')}
        value={projectId}
        onCatalogsChange={(catalogs) => setKnownIds(catalogs.map(({ id }) => id))}
        onChange={(id) => {
          setProjectId(id)
          saveAssetPickerProject(memoryKey, id)
        }}
      />
    </Modal>
  )
}
