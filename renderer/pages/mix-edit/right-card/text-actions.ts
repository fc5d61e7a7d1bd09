import type { MixClip, TextStyle } from '../../../../common/records/mix-project'
import { estimateTextBoxHeightPercent } from '../../../../common/text/estimate'
import { textLengths } from '../../../../common/text/style'
import { findClip } from '../../../model/document/lookup'
import type { EditorSession } from '../session/editor-session'

const MIN_BOX_HEIGHT = 6

/** What one subtitle shares with all others; its place, its size and its keywords stay its own. */
const TYPOGRAPHY = [
  ...(['fontFamily', 'fontSize', 'color', 'fontWeight', 'fontStyle', 'textDecoration', 'textAlign'] as const),
  ...(['verticalAlign', 'letterSpacing', 'lineSpacing', 'opacity', 'stroke', 'strokeColor', 'strokeWidth'] as const),
  ...(['background', 'backgroundMode', 'backgroundColor', 'backgroundOpacity', 'backgroundRadius'] as const),
  ...(['backgroundHeight', 'backgroundWidth', 'shadow', 'shadowColor', 'shadowOpacity', 'shadowBlur'] as const),
  ...(['shadowDistance', 'shadowAngle'] as const),
]

const typographyOf = (style: Partial<TextStyle>): Partial<TextStyle> =>
  Object.fromEntries(
    TYPOGRAPHY.map((field) => [field, style[field]] as const).filter(([, value]) => value !== undefined),
  )

/** A box that the user drew keeps its width; a larger text makes it higher. */
function withFittingBox(
  text: string,
  style: Partial<TextStyle> | undefined,
  patch: Partial<TextStyle>,
): Partial<TextStyle> {
  const isResized = patch.fontSize !== undefined || patch.scale !== undefined
  if (!isResized || !style || style.boxAuto !== false || !style.boxWidth || !style.boxHeight) return patch
  if (style.boxScaleX !== undefined || style.boxScaleY !== undefined) return patch
  const { fontSize, lineSpacing, letterSpacing } = textLengths({ ...style, ...patch })
  const boxWidth = Math.max(1, style.boxWidth)
  const height = estimateTextBoxHeightPercent(text, fontSize, boxWidth, lineSpacing, letterSpacing)
  return { ...patch, boxWidth, boxHeight: Math.max(MIN_BOX_HEIGHT, height), boxAuto: false }
}

/** What the text inspector reports, as orders for the timeline. */
export function textActions(session: EditorSession) {
  const { orders, selection } = session
  const chosen = (): MixClip | undefined => {
    const { clip } = selection.state
    return clip && ((session.project && findClip(session.project, clip.id)?.clip) ?? clip)
  }
  return {
    /** The last words may come when another clip is selected already. */
    onTextChange(name: string, clipId = selection.state.clip?.id) {
      if (clipId) orders.send('textClipRenameRequest', { clipId, name })
    },
    onStyleChange(patch: Partial<TextStyle>) {
      const clip = chosen()
      if (!clip) return
      const clipIds = selection.state.clips.map(({ id }) => id)
      orders.send('textClipStyleRequest', {
        clipId: clip.id,
        clipIds: clipIds.length > 1 ? clipIds : undefined,
        patch: withFittingBox(clip.name, clip.textStyle, patch),
        applyToAll: selection.state.appliesToAll,
      })
    },
    /** Gives all subtitles the look of the selected one. */
    spreadStyle() {
      const clip = chosen()
      const patch = typographyOf(clip?.textStyle ?? {})
      if (clip && Object.keys(patch).length > 0)
        orders.send('textClipStyleRequest', { clipId: clip.id, patch, applyToAll: true })
    },
  }
}
