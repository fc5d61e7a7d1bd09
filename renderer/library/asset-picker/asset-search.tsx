import { useI18n } from '../../i18n/locale'
import { SearchField } from '../../ui/kit/text-fields'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'

interface AssetSearchProps {
  /** As the first field of the dialog. */
  takesFocus: boolean
  value: string
  onChange: (text: string) => void
}

export function AssetSearch({ takesFocus, value, onChange }: AssetSearchProps) {
  const { t } = useI18n()
  const field = useOpeningFocus<HTMLInputElement>()
  const label = t('aiFilm.picker.searchPlaceholder')
  return (
    <SearchField
      ref={takesFocus ? field : undefined}
      className="asset-picker__search"
      placeholder={label}
      aria-label={label}
      value={value}
      onChange={(event) => onChange(event.target.value)}
    />
  )
}
