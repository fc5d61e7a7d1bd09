import { Checkbox, type CheckboxProps } from '../kit/choices'
import './picture-tick.css'

/** Chooses the picture whose corner it lies on. */
export const PictureTick = (props: Omit<CheckboxProps, 'children'>) => (
  // The box's surroundings tick it as well: a click that misses it by a hair must not open the picture.
  // biome-ignore lint/a11y/noLabelWithoutControl: the box has a name of its own
  <label className="picture-tick">
    <Checkbox {...props} />
  </label>
)
