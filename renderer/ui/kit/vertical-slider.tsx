import { classNames } from './class-names'
import { RangeSlider, type RangeSliderProps } from './range-slider'

/** A slider that stands upright, for a pop-over. */
export const VerticalSlider = ({ className, ...rest }: Omit<RangeSliderProps, 'origin'>) => (
  <RangeSlider {...rest} aria-orientation="vertical" className={classNames('ui-slider--upright', className)} />
)
