const CLOSING_MARKS = /[，。；、,;）)】\]》>]+$/

/** The first web address in a text, such as one that an app copied for sharing; undefined without one. */
export const findShareLink = (text: string): string | undefined =>
  /https?:\/\/\S+/i.exec(text)?.[0].replace(CLOSING_MARKS, '') || undefined
