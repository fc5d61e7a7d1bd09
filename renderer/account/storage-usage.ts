const KIBIBYTE = 1024
const MEBIBYTE = 1024 ** 2
const GIBIBYTE = 1024 ** 3

export function formatBytes(bytes: unknown): string {
  const count = Math.max(0, Number(bytes) || 0)
  const [unit, size] = count < MEBIBYTE ? ['KB', KIBIBYTE] : count < GIBIBYTE ? ['MB', MEBIBYTE] : ['GB', GIBIBYTE]
  const value = count / size
  return `${value.toFixed(value < 10 ? 1 : 0)}${unit}`
}

/** Such as "1.5GB / 100GB". */
export const formatStorageUsage = (used?: number, quota?: number) => `${formatBytes(used)} / ${formatBytes(quota)}`
