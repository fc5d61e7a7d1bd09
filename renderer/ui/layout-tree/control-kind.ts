const NAMED_KINDS = ['switch', 'checkbox', 'radio', 'select', 'textarea', 'input', 'slider'] as const

export type ControlKind = (typeof NAMED_KINDS)[number] | 'tab' | 'button'

/** What a layer's name says about its use; the pointer's shape follows it. */
export function controlKindOf(name = ''): ControlKind | undefined {
  const lower = name.toLowerCase()
  const named = NAMED_KINDS.find((kind) => lower.includes(kind))
  if (named) return named
  if (lower.includes('tab') && !lower.includes('bar')) return 'tab'
  return lower.includes('button') ? 'button' : undefined
}
