import type { VariantTextClip } from '../../../common/records/variant'
import type { FilmPlayer } from '../engine/film-player'
import { FilmText } from '../texts/film-text'
import { useStagedClips } from './use-player'

const isDrawnText = ({ text, style }: Pick<VariantTextClip, 'text' | 'style'>): boolean =>
  text?.trim() !== '' && !style?.hidden

export const FilmTexts = ({ player, clips }: { player: FilmPlayer; clips: readonly VariantTextClip[] }) =>
  useStagedClips(player, clips, 0).map(({ clip }) => isDrawnText(clip) && <FilmText key={clip.id} clip={clip} />)
