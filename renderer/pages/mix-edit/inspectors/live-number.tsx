import { NumericField, type NumericFieldProps } from '../../../ui/kit/numeric-field'
import { useLiveValue } from './use-live-value'

/** A number of the project. The slider follows the hand, and the project's value after every change from elsewhere. */
export function LiveNumber({ value = 0, onChange, ...field }: NumericFieldProps) {
  const [shown, setShown] = useLiveValue(value)
  const change = (number: number) => {
    setShown(number)
    onChange(number)
  }
  return <NumericField {...field} value={shown} onChange={change} />
}
