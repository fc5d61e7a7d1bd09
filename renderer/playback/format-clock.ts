export { formatClock } from '../library/material/format'
