import { ChevronRight, Folder, FolderKanban, FolderOpen } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { type Appearance, Modal, ModalFooter } from '../../ui/kit/modal'
import { EmptyState } from '../../ui/kit/states'
import { expandableFolderIds, type FolderBranch } from '../material/folder-tree'
import './move-dialog.css'

export interface MoveTarget extends FolderBranch {
  name: string
  children: readonly MoveTarget[]
  /** Given for material projects. */
  projectId?: number
}

export interface MoveDialogProps {
  /** Undefined while it loads. */
  tree: readonly MoveTarget[] | undefined
  isBlocked: (folderId: number) => boolean
  hint: string
  busy?: boolean
  appearance?: Appearance
  onClose: () => void
  onConfirm: (targetId: number) => void
}

/** Chooses the folder that files and folders are moved into. */
export function MoveDialog({ tree, isBlocked, hint, busy, appearance = 'light', onClose, onConfirm }: MoveDialogProps) {
  const { t } = useI18n()
  const [targetId, setTargetId] = useState(0)
  return (
    <Modal
      open
      title={t('mixCloud.dialog.move.title')}
      width="480px"
      appearance={appearance}
      onClose={onClose}
      footer={
        <ModalFooter
          appearance={appearance}
          cancelLabel={t('common.cancel')}
          confirmLabel={t('mixCloud.dialog.move.confirm')}
          confirmDisabled={busy || targetId === 0}
          onCancel={onClose}
          onConfirm={() => onConfirm(targetId)}
        />
      }
    >
      {t('mixCloud.move.pickTarget')}
      <div className="move-dialog__tree scroll">
        {tree ? (
          <FolderTreePickerRows tree={tree} isBlocked={isBlocked} chosenId={targetId} onChoose={setTargetId} />
        ) : (
          <p>{t('mixCloud.move.loadingTree')}</p>
        )}
        {tree?.length === 0 && <EmptyState title={t('mixCloud.empty.moveTree')} />}
      </div>
      <p className="field__note">{hint}</p>
    </Modal>
  )
}

interface FolderRowsProps {
  tree: readonly MoveTarget[]
  isBlocked: (folderId: number) => boolean
  chosenId: number
  onChoose: (id: number) => void
}

function FolderTreePickerRows({ tree, ...rows }: FolderRowsProps) {
  const [expandedIds, setExpandedIds] = useState<ReadonlySet<number>>(() => expandableFolderIds(tree))
  const toggle = (id: number) =>
    setExpandedIds((now) => {
      const next = new Set(now)
      if (!next.delete(id)) next.add(id)
      return next
    })
  return <FolderRows {...rows} tree={tree} depth={0} expandedIds={expandedIds} onToggle={toggle} />
}

type NestedRowsProps = FolderRowsProps & {
  depth: number
  expandedIds: ReadonlySet<number>
  onToggle: (id: number) => void
}

const FolderRows = ({ tree, ...rows }: NestedRowsProps) =>
  tree.map((node) => (
    <div key={node.id}>
      <FolderRow {...rows} node={node} />
      {rows.expandedIds.has(node.id) && <FolderRows {...rows} tree={node.children} depth={rows.depth + 1} />}
    </div>
  ))

function FolderRow({
  node: { id, name, children, projectId },
  depth,
  expandedIds,
  isBlocked,
  chosenId,
  onChoose,
  onToggle,
}: Omit<NestedRowsProps, 'tree'> & { node: MoveTarget }) {
  const { t } = useI18n()
  const expanded = expandedIds.has(id)
  const chosen = id === chosenId
  const blocked = isBlocked(id)
  const Icon = projectId ? FolderKanban : chosen ? FolderOpen : Folder
  return (
    <div
      className={classNames('move-dialog__row', chosen && 'is-active')}
      style={{ '--depth': depth } as CSSProperties}
    >
      {children.length > 0 ? (
        <button
          type="button"
          className="move-dialog__arrow"
          aria-label={t(expanded ? 'mixCloud.folder.collapse' : 'mixCloud.folder.expand')}
          aria-expanded={expanded}
          onClick={() => onToggle(id)}
        >
          <ChevronRight className="i i-14" />
        </button>
      ) : (
        <span className="move-dialog__arrow" />
      )}
      <button
        type="button"
        className="move-dialog__name"
        aria-pressed={chosen}
        disabled={blocked}
        title={blocked ? t('assetPicker.moveDisabled') : name}
        onClick={() => onChoose(id)}
      >
        <Icon className="i" />
        <span className="cut">{name}</span>
      </button>
    </div>
  )
}
