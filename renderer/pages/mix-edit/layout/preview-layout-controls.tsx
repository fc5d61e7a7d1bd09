/*
 * Draws the buttons that choose where the preview stands, and the toggle that folds them away. It
 * keeps no state of its own: the mode and the collapsed flag come in as props and each click goes
 * out through a callback, so a button looks pressed only once the owner has handed down the new
 * mode.
 */
import { ChevronLeft, CircleQuestionMark } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { PreviewFloatIcon, PreviewLeftIcon, PreviewRightIcon, PreviewTopIcon } from '../../../ui/kit/own-icons'
import type { PreviewLayoutMode } from './preview-placement'

interface PreviewLayoutControlsProps {
  /**
   * Compared with the mode of each place to mark the pressed button. The marked one stays
   * clickable, so a second press reaches the owner too.
   */
  mode: PreviewLayoutMode
  /**
   * Hides the help and the place buttons, not the preview. The toggle remains, now labelled as
   * expand and with aria-expanded false.
   */
  collapsed: boolean
  onToggleCollapsed: () => void
  onDockLeft: () => void
  onHalf: () => void
  onFull: () => void
  onFloat: () => void
}

export function PreviewLayoutControls(props: PreviewLayoutControlsProps) {
  const { mode, collapsed, onToggleCollapsed, onDockLeft, onHalf, onFull, onFloat } = props
  const { t } = useI18n()
  // The buttons appear in this order. `id` names the button and `mode` is what gets compared; they
  // differ for 'left', whose test id is preview-layout-dock-left.
  const places = [
    { id: 'dock-left', mode: 'left', label: t('previewLayout.dockLeft'), Icon: PreviewLeftIcon, onClick: onDockLeft },
    { id: 'half', mode: 'half', label: t('previewLayout.half'), Icon: PreviewTopIcon, onClick: onHalf },
    { id: 'full', mode: 'full', label: t('previewLayout.full'), Icon: PreviewRightIcon, onClick: onFull },
    { id: 'floating', mode: 'floating', label: t('previewLayout.floating'), Icon: PreviewFloatIcon, onClick: onFloat },
  ] as const
  return (
    <div
      className="mix-preview-header__actions"
      data-testid="mix-preview-layout-controls"
      data-instant-tip-side="bottom"
    >
      {!collapsed && (
        <>
          <span
            className="mix-preview-header__help"
            data-testid="mix-preview-layout-help"
            data-instant-tip={t('previewLayout.qualityTip')}
          >
            <CircleQuestionMark className="i i-14" role="img" aria-label={t('previewLayout.help')} />
            <span aria-hidden="true">{t('previewLayout.help')}</span>
          </span>
          <i className="mix-preview-header__divider" />
        </>
      )}
      <IconButton
        label={t(collapsed ? 'previewLayout.expand' : 'previewLayout.collapse')}
        className="mix-preview-header__toggle"
        data-testid="mix-preview-layout-toggle"
        aria-expanded={!collapsed}
        onClick={onToggleCollapsed}
      >
        <ChevronLeft className="i" />
      </IconButton>
      {!collapsed &&
        places.map(({ id, mode: own, label, Icon, onClick }) => (
          <IconButton
            key={id}
            label={label}
            pressed={mode === own}
            className={classNames(mode === own && 'is-active')}
            data-testid={`preview-layout-${id}`}
            onClick={onClick}
          >
            <Icon className="i" />
          </IconButton>
        ))}
    </div>
  )
}
