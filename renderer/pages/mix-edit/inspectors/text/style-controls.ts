import type { TextStyle } from '../../../../../common/records/mix-project'
import type { FullTextStyle } from '../../../../../common/text/style'

/** What the sections of the text panel share. */
export interface StyleSectionProps {
  /** What the text is drawn with, whatever its own style leaves out. */
  style: FullTextStyle
  onChange: (patch: Partial<TextStyle>) => void
}
