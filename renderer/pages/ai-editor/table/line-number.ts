const NUMBERED = /^\d+\.\s/
/** A digit behind the point belongs to the text: "3.5折". */
const LEADING_NUMBER = /^\s*\d+\.(?!\d)\s*/

/** Lines are stored without the number that the table shows before them. */
export const stripLeadingNumber = (text: string): string => text.replace(LEADING_NUMBER, '')

export const numberedLine = (line: string): string => (!line || NUMBERED.test(line) ? line : `1. ${line}`)
