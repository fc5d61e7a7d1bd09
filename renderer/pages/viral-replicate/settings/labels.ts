/*
 * Turns stored ratio and resolution codes into display text, such as 720P into 720p.
 */
import { translate } from '../../../i18n/translate'

export const ratioLabel = (ratio: string): string =>
  ratio === 'adaptive' ? translate('aiFilm.ratio.followSource') : ratio

export const resolutionLabel = (resolution: string): string => resolution.replace('P', 'p')
