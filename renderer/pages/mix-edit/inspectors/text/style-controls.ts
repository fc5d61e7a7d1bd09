import type { TextStyle } from '../../../../../common/records/mix-project'

/** What the sections of the text panel share. */
export interface StyleSectionProps {
  /** Fields may be missing; each control then shows what the text is drawn with. */
  style: Partial<TextStyle>
  onChange: (patch: Partial<TextStyle>) => void
}
