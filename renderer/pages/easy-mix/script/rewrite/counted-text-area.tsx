import type { ComponentProps } from 'react'
import { TextArea } from '../../../../ui/kit/text-fields'
import './counted-text-area.css'

interface CountedTextAreaProps extends ComponentProps<'textarea'> {
  value: string
  maxLength: number
}

/** Says how much of its room is used. */
export function CountedTextArea(props: CountedTextAreaProps) {
  return (
    <span className="counted-text">
      <TextArea {...props} />
      <small className="num">
        {props.value.length}/{props.maxLength}
      </small>
    </span>
  )
}
