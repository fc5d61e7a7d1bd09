import { twoDigits } from '../../../common/numbers'

/** mm:ss, from one hour on hh:mm:ss. */
export function formatDuration(seconds: number): string {
  if (!(seconds >= 0 && Number.isFinite(seconds))) return '00:00'
  const whole = Math.floor(seconds)
  const fields = [Math.floor((whole % 3600) / 60), whole % 60]
  if (whole >= 3600) fields.unshift(Math.floor(whole / 3600))
  return fields.map(twoDigits).join(':')
}

/** Whole minutes and seconds in two digits each; minutes go on past 59. */
export function formatClock(seconds: number): string {
  const whole = seconds >= 0 && Number.isFinite(seconds) ? Math.floor(seconds) : 0
  return [Math.floor(whole / 60), whole % 60].map(twoDigits).join(':')
}

const MEBIBYTE = 1024 ** 2
const GIBIBYTE = 1024 ** 3

export function formatFileSize(bytes: unknown): string {
  const size = typeof bytes === 'number' && bytes > 0 ? bytes : 0
  return size >= GIBIBYTE ? `${(size / GIBIBYTE).toFixed(2)}G` : `${(size / MEBIBYTE).toFixed(1)}MB`
}

/** Local date and time; a text that is no date is shown as it is. */
export function formatDateTime(value: unknown): string {
  if (typeof value !== 'string' && typeof value !== 'number' && !(value instanceof Date)) return ''
  const date = new Date(value)
  if (Number.isNaN(date.getTime())) return typeof value === 'string' ? value : ''
  const day = [date.getMonth() + 1, date.getDate()].map(twoDigits).join('-')
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')
  return `${String(date.getFullYear()).padStart(4, '0')}-${day} ${time}`
}

/** Local date and time without seconds; a text that is no date stays as it is. */
export function formatDateTimeMinutes(text: string | undefined): string {
  const formatted = formatDateTime(text)
  return formatted === text ? formatted : formatted.slice(0, -':00'.length)
}
