import { useVirtualizer } from '@tanstack/react-virtual'
import { ChevronRight, Folder, FolderKanban, FolderOpen } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, useMemo, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { type Appearance, Modal, ModalFooter } from '../../ui/kit/modal'
import { scrollerOf } from '../../ui/kit/scroller-of'
import { EmptyState } from '../../ui/kit/states'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { expandableFolderIds, type FolderBranch, folderParentMap } from '../material/folder-tree'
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
  // A colleague may have deleted it since it was chosen.
  const hasTarget = useMemo(() => folderParentMap(tree ?? []).has(targetId), [tree, targetId])
  useEscape(onClose)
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
          confirmDisabled={busy || !hasTarget}
          onCancel={onClose}
          onConfirm={() => onConfirm(targetId)}
        />
      }
    >
      {t('mixCloud.move.pickTarget')}
      <div className="move-dialog__tree scroll">
        {tree ? (
          <MoveTargets {...{ tree, isBlocked }} chosenId={targetId} onChoose={setTargetId} />
        ) : (
          <p>{t('mixCloud.move.loadingTree')}</p>
        )}
        {tree?.length === 0 && <EmptyState title={t('mixCloud.empty.moveTree')} />}
      </div>
      <p className="field__note">{hint}</p>
    </Modal>
  )
}

interface MoveTargetsProps {
  tree: readonly MoveTarget[]
  isBlocked: (folderId: number) => boolean
  chosenId: number
  onChoose: (id: number) => void
}

const ROW_HEIGHT = 32

interface Row {
  node: MoveTarget
  depth: number
}
const rowsOf = (tree: readonly MoveTarget[], expandedIds: ReadonlySet<number>, depth = 0): Row[] =>
  tree.flatMap((node) => [
    { node, depth },
    ...(expandedIds.has(node.id) ? rowsOf(node.children, expandedIds, depth + 1) : []),
  ])

/** Everything stands open at first. A team can have thousands of folders, so only those near the visible part are drawn. */
function MoveTargets({ tree, ...choice }: MoveTargetsProps) {
  const { t } = useI18n()
  const list = useOpeningFocus<HTMLDivElement>()
  const [expandedIds, setExpandedIds] = useState<ReadonlySet<number>>(() => expandableFolderIds(tree))
  const rows = useMemo(() => rowsOf(tree, expandedIds), [tree, expandedIds])
  const virtual = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scrollerOf(list.current),
    estimateSize: () => ROW_HEIGHT,
    overscan: 10,
  })
  const toggle = (id: number) =>
    setExpandedIds((now) => {
      const next = new Set(now)
      if (!next.delete(id)) next.add(id)
      return next
    })
  const onKeyDown = (event: KeyboardEvent) => {
    const at = rows.findIndex(({ node }) => node.id === choice.chosenId)
    const chosen = rows[at]?.node
    const isOpen = chosen !== undefined && expandedIds.has(chosen.id)
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      const isFree = ({ node }: Row) => !choice.isBlocked(node.id)
      const next =
        event.key === 'ArrowDown' ? rows.slice(at + 1).find(isFree) : rows.slice(0, Math.max(0, at)).findLast(isFree)
      if (next) {
        choice.onChoose(next.node.id)
        virtual.scrollToIndex(rows.indexOf(next))
      }
    } else if (chosen?.children.length && event.key === (isOpen ? 'ArrowLeft' : 'ArrowRight')) toggle(chosen.id)
    else return
    event.preventDefault()
  }
  return (
    <div
      ref={list}
      role="tree"
      tabIndex={0}
      aria-label={t('mixCloud.move.pickTarget')}
      className="move-dialog__rows"
      style={{ height: virtual.getTotalSize() }}
      onKeyDown={onKeyDown}
    >
      {virtual.getVirtualItems().map(({ index, start }) => {
        const row = rows[index]
        return (
          row && (
            <FolderRow
              key={row.node.id}
              {...choice}
              {...row}
              top={start}
              expanded={expandedIds.has(row.node.id)}
              onToggle={toggle}
            />
          )
        )
      })}
    </div>
  )
}

interface FolderRowProps extends Row, Omit<MoveTargetsProps, 'tree'> {
  top: number
  expanded: boolean
  onToggle: (id: number) => void
}

function FolderRow({
  node: { id, name, children, projectId },
  depth,
  top,
  expanded,
  isBlocked,
  chosenId,
  onChoose,
  onToggle,
}: FolderRowProps) {
  const { t } = useI18n()
  const chosen = id === chosenId
  const blocked = isBlocked(id)
  const Icon = projectId ? FolderKanban : chosen ? FolderOpen : Folder
  return (
    <div
      role="treeitem"
      tabIndex={-1}
      aria-level={depth + 1}
      aria-selected={chosen}
      aria-expanded={children.length ? expanded : undefined}
      className={classNames('move-dialog__row', chosen && 'is-active')}
      style={{ '--depth': depth, translate: `0 ${top}px` } as CSSProperties}
    >
      {children.length > 0 ? (
        <button
          type="button"
          tabIndex={-1}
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
        tabIndex={-1}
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
