import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process'
import { endWithApplication } from '../../platform/system/end-with-application'

/**
 * Video frames are large and many, and most of their cost on Linux is the system handing out memory page by page.
 * Large pages, kept once taken, save a film up to a sixth of its time. Other systems and C libraries ignore this.
 */
const LARGE_PAGES = 'glibc.malloc.hugetlb=1:glibc.malloc.mmap_threshold=33554432:glibc.malloc.top_pad=67108864'

/** Throws when the arguments are too long. Work without pictures needs no large pages, which only take memory then. */
export function startProgram(
  executable: string,
  args: readonly string[],
  stdio: SpawnOptions['stdio'],
  { hasPictures = true } = {},
): ChildProcess {
  const env = hasPictures ? { GLIBC_TUNABLES: LARGE_PAGES, ...process.env } : process.env
  return endWithApplication(spawn(executable, args, { windowsHide: true, stdio, env }))
}
