import { findShareLink } from '../../../../common/share-link'

export const MAX_EXTRACT_LINKS = 10

/** The links in lines of shared text, one for each line. */
export const parseExtractLinks = (text: string): string[] =>
  text
    .split(/\r?\n/)
    .flatMap((line) => findShareLink(line) ?? [])
    .slice(0, MAX_EXTRACT_LINKS)
