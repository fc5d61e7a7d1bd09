import { RangeSlider } from '../../../ui/kit/range-slider'
import { useHeldSlider } from '../controls/use-held-slider'

interface VolumeSliderRowProps {
  label: string
  /** 0 to 100. */
  value: number
  onChange: (value: number) => void
  'data-testid'?: string
}

export function VolumeSliderRow({ label, value, onChange, ...rest }: VolumeSliderRowProps) {
  const { shown, slider } = useHeldSlider({ value, onChange })
  return (
    <div className="easy-mix-finish__row" data-testid={rest['data-testid']}>
      <span>{label}</span>
      <RangeSlider {...slider} aria-label={label} />
      <output className="num">{shown}</output>
    </div>
  )
}
