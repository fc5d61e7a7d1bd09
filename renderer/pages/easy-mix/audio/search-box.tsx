import { X } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { IconButton } from '../../../ui/kit/button'
import { SearchField } from '../../../ui/kit/text-fields'

interface SearchBoxProps {
  placeholder: string
  label?: string
  value: string
  onChange: (text: string) => void
  onClear: () => void
  onEnter?: () => void
  testId: string
}

/** Escape and the cross empty it. */
export function SearchBox({
  placeholder,
  label = placeholder,
  value,
  onChange,
  onClear,
  onEnter,
  testId,
}: SearchBoxProps) {
  const { t } = useI18n()
  return (
    <SearchField
      className="w-full"
      placeholder={placeholder}
      aria-label={label}
      value={value}
      data-testid={testId}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={(event) => {
        if (event.key === 'Enter' && !event.nativeEvent.isComposing) onEnter?.()
        if (event.key === 'Escape' && value) onClear()
      }}
      end={
        value && (
          <IconButton label={t('common.clearSearch')} data-testid={`${testId}-clear`} onClick={onClear}>
            <X className="i i-14" />
          </IconButton>
        )
      }
    />
  )
}
