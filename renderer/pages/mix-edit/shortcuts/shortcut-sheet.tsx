import { X } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { MIX_SHORTCUT_GROUPS } from './shortcut-groups'
import './shortcut-sheet.css'

export interface ShortcutSheetProps {
  open: boolean
  onClose: () => void
}

export const ShortcutSheet = ({ open, onClose }: ShortcutSheetProps) => (open ? <Sheet onClose={onClose} /> : null)

function Sheet({ onClose }: { onClose: () => void }) {
  const { t } = useI18n()
  const close = useOpeningFocus<HTMLButtonElement>()
  useEscape(onClose)
  return (
    <PageOverlayPortal>
      <div className="ui-modal ui-modal--dark" data-testid="mix-shortcuts-layer">
        <div className="ui-modal__backdrop" aria-hidden="true" onClick={onClose} />
        <div
          className="ui-modal__panel ui-modal__panel--rounded mix-shortcuts"
          role="dialog"
          aria-modal="true"
          aria-label={t('mixShortcut.title')}
          data-testid="mix-shortcuts-panel"
        >
          <header className="ui-modal__header">
            <h2 className="ui-modal__title">{t('mixShortcut.title')}</h2>
            <button
              ref={close}
              type="button"
              className="ui-modal__close"
              aria-label={t('common.close')}
              data-testid="mix-shortcuts-close"
              onClick={onClose}
            >
              <X className="i i-18" />
            </button>
          </header>
          <div className="ui-modal__body scroll mix-shortcuts__groups">
            {MIX_SHORTCUT_GROUPS.map(({ titleKey, items }) => (
              <section key={titleKey} data-testid={`mix-shortcuts-group-${titleKey}`}>
                <h3 className="mix-shortcuts__title">{t(titleKey)}</h3>
                {items.map(({ id, labelKey, keys }) => (
                  <p key={id} className="mix-shortcuts__row" data-testid={`mix-shortcuts-row-${id}`}>
                    {t(labelKey)}
                    <span>
                      {keys.split(' ').map((key) => (
                        <kbd key={key}>{key}</kbd>
                      ))}
                    </span>
                  </p>
                ))}
              </section>
            ))}
          </div>
        </div>
      </div>
    </PageOverlayPortal>
  )
}
