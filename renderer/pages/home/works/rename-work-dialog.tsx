/*
 * Asks for a new title of a work and hands the typed text to `onRename`; the saving itself is the
 * caller's. The field takes its first value from the work once, so a later change of the work does
 * not overwrite what is being typed. The save button and the Enter key share one callback.
 */
import { useEffect, useState } from 'react'
import type { RemixWork } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { remixTaskTitle, UNTITLED_CREATIVE_TITLE } from '../../../shell/remix-task-title'
import { TextInput } from '../../../ui/kit/text-fields'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { WorkDialog } from './work-dialog'

const TITLE_MAX_LENGTH = 200

interface RenameWorkDialogProps {
  work: RemixWork
  busy: boolean
  onClose: () => void
  onRename: (name: string) => void
}

export function RenameWorkDialog({ work, busy, onClose, onRename }: RenameWorkDialogProps) {
  const { t } = useI18n()
  const title = remixTaskTitle(work)
  // An untitled work starts with an empty field, which lets the placeholder speak.
  const [name, setName] = useState(title === UNTITLED_CREATIVE_TITLE ? '' : title)
  const input = useOpeningFocus<HTMLInputElement>()
  useEffect(() => input.current?.select(), [input])
  const label = t('remixWorks.namePlaceholder')
  // Enter checks `busy` itself, as the disabled button does not hold back the key.
  const rename = () => onRename(name)
  return (
    <WorkDialog
      title={t('remixWorks.renameTitle')}
      confirmLabel={t('common.save')}
      busy={busy}
      onClose={onClose}
      onConfirm={rename}
    >
      <TextInput
        ref={input}
        fullWidth
        value={name}
        maxLength={TITLE_MAX_LENGTH}
        placeholder={label}
        aria-label={label}
        onChange={(event) => setName(event.target.value.replaceAll(/[\\/]/g, ''))}
        onEnter={() => !busy && rename()}
      />
    </WorkDialog>
  )
}
