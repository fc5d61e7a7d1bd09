// For tests: texts as the players draw them, in a page that holds nothing else.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { VariantTextClip } from '../../../common/records/variant'
import { FilmText } from '../texts/film-text'

export { withEmojiPictures } from '../../model/text/emoji-pictures'

/** Into an element of the design frame's size, with all fonts there. */
export async function drawTexts(clips: readonly VariantTextClip[], stage: HTMLElement): Promise<void> {
  flushSync(() => createRoot(stage).render(clips.map((clip) => <FilmText key={clip.id} clip={clip} />)))
  await new Promise(requestAnimationFrame)
  await document.fonts.ready
}
