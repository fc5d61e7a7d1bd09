/** A mobile number of mainland China. */
export const MOBILE_PHONE_PATTERN = /^1[3-9]\d{9}$/
export const PHONE_DIGITS = 11
export const CODE_DIGITS = 6

export const digitsOf = (text: string, most: number): string => text.replace(/\D/g, '').slice(0, most)

export function maskPhoneNumber(phone: string | undefined): string {
  const number = phone?.trim() ?? ''
  if (number.length < 7) return number || '-'
  return `${number.slice(0, 3)}****${number.slice(-4)}`
}
