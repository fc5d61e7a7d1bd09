// Chinese texts go on right behind an address, without a space; none of these marks stands in one.
const LINK = /https?:\/\/[^\s，。；、！？：（）【】《》「」“”…]+/i
const CLOSING_MARKS = /[,;)\]>]+$/

/** The first web address in a text, such as one that an app copied for sharing; undefined without one. */
export const findShareLink = (text: string): string | undefined =>
  LINK.exec(text)?.[0].replace(CLOSING_MARKS, '') || undefined
