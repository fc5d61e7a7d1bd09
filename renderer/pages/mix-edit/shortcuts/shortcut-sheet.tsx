/*
 * Shows the table of shortcuts in a dark modal, one section for each group.
 */
import { useI18n } from '../../../i18n/locale'
import { Modal } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import { MIX_SHORTCUT_GROUPS } from './shortcut-groups'
import './shortcut-sheet.css'

export interface ShortcutSheetProps {
  open: boolean
  onClose: () => void
}

/**
 * The blanks in `keys` part the caps, so "Ctrl S" gives two `kbd` elements. The cap's text is also
 * its React key, so a combination must not name a key twice. Only the cap "空格" is translated; the
 * others appear as they stand.
 */
export function ShortcutSheet({ open, onClose }: ShortcutSheetProps) {
  const { t } = useI18n()
  // Hooks run while the sheet is closed too, so `open` is passed along with the handler.
  useEscape(onClose, open)
  return (
    <Modal
      open={open}
      appearance="dark"
      width="620px"
      title={t('mixShortcut.title')}
      testId="mix-shortcuts-layer"
      closeTestId="mix-shortcuts-close"
      onClose={onClose}
    >
      <div className="mix-shortcuts" data-testid="mix-shortcuts-panel">
        {MIX_SHORTCUT_GROUPS.map(({ titleKey, items }) => (
          <section key={titleKey} data-testid={`mix-shortcuts-group-${titleKey}`}>
            <h3 className="mix-shortcuts__title">{t(titleKey)}</h3>
            {items.map(({ id, labelKey, keys }) => (
              <p key={id} className="mix-shortcuts__row" data-testid={`mix-shortcuts-row-${id}`}>
                {t(labelKey)}
                <span>
                  {keys.split(' ').map((key) => (
                    <kbd key={key}>{key === '空格' ? t('mixShortcut.spaceKey') : key}</kbd>
                  ))}
                </span>
              </p>
            ))}
          </section>
        ))}
      </div>
    </Modal>
  )
}
