import type { SubtitleSettings } from '../../../../common/records/mix-project'
import type { StoryboardSubtitleRow } from '../../../model/variants/subtitle-rows'
import type { EditorSession } from '../session/editor-session'

/** What the subtitle panel reports, as orders for the timeline. `getRow` answers the row that it shows. */
export function subtitleActions({ orders }: EditorSession, getRow: () => StoryboardSubtitleRow | undefined) {
  const setKeywords = (segmentClipId: string, segmentKeywords: readonly number[]) =>
    orders.send('subtitleEditRequest', { segmentClipId, segmentKeywords })
  return {
    onModeChange: (mode: SubtitleSettings['mode']) => orders.send('subtitleEditRequest', { settings: { mode } }),
    onSegmentTextCommit: (segmentClipId: string, text: string) =>
      orders.send('subtitleEditRequest', { segmentClipId, text }),
    onDeleteSegment: (segmentClipId: string) => orders.send('subtitleEditRequest', { segmentClipId, action: 'delete' }),
    onMergeSegment: (segmentClipId: string, text: string) =>
      orders.send('subtitleEditRequest', { segmentClipId, text, action: 'merge' }),
    onSplitSegment: (segmentClipId: string, charOffset: number, text: string) =>
      orders.send('subtitleEditRequest', { segmentClipId, charOffset, text, action: 'split' }),
    onToggleKeyword(clipId: string, index: number) {
      const keywords = getRow()?.segments.find((segment) => segment.clipId === clipId)?.keywords ?? []
      setKeywords(clipId, keywords.includes(index) ? keywords.filter((other) => other !== index) : [...keywords, index])
    },
    onClearKeywords() {
      for (const { clipId, keywords } of getRow()?.segments ?? []) if (keywords.length > 0) setKeywords(clipId, [])
    },
  }
}
