import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

function descendantsOf(root: number): number[] {
  const rows = execFileSync('ps', ['-A', '-o', 'pid=,ppid='], { encoding: 'utf8' }).trim().split('\n')
  const pairs = rows.map((row) => row.trim().split(/\s+/).map(Number))
  const found = [root]
  for (const parent of found) for (const [pid = 0, ppid] of pairs) if (ppid === parent) found.push(pid)
  return found
}

/** Megabytes of a process and all that it started. What several of them share counts once. */
export function memoryOf(processId: number): number {
  const kilobytes = descendantsOf(processId).map((pid) => {
    try {
      return Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8'))?.[1] ?? 0)
    } catch {
      // It ended meanwhile.
      return 0
    }
  })
  return kilobytes.reduce((sum, size) => sum + size, 0) / 1000
}
