export const MAX_EXTRACT_LINKS = 10

const LINK = /https?:\/\/\S+/
const CLOSING = /[，。；、,;）)】\]》>]+$/

/** The links in lines of shared text, one for each line. */
export const parseExtractLinks = (text: string): string[] =>
  text
    .split(/\r?\n/)
    .flatMap((line) => LINK.exec(line)?.[0].replace(CLOSING, '').trim() || [])
    .slice(0, MAX_EXTRACT_LINKS)
