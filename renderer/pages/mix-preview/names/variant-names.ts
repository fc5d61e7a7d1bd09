// Names that the user gave to variants, by their numbers. They last as long as the application is installed.
import { isRecord } from '../../../../common/values'
import { translate } from '../../../i18n/translate'

export const VARIANT_NAME_MAX = 50

export type VariantNames = Readonly<Record<number, string>>

export interface RenamedVariant {
  index: number
  name: string
}

export const variantNamesStorageKey = (taskId: number | null | undefined): string =>
  `lmv:preview-variant-names:${taskId || 'local'}`

/** Never ends in half a character. */
export const limitVariantName = (name: string, length = VARIANT_NAME_MAX): string =>
  name.slice(0, length).replace(/[\uD800-\uDBFF]$/, '')

export const cutVariantName = (name: string): string => limitVariantName(name.trim())

/** Also the name of the exported file. */
export const defaultVariantName = (index: number): string => translate('mixPreview.variant.defaultName', { index })

export const variantDisplayName = (names: VariantNames, index: number): string =>
  cutVariantName(names[index] ?? '') || defaultVariantName(index)

/** A long name gives way to its number: without it all films would have the same one. */
export function unifiedVariantName(base: string, index: number): string {
  const number = `_${index}`
  return base.trim() && limitVariantName(base.trim(), VARIANT_NAME_MAX - number.length) + number
}

function parseNames(text: string): VariantNames {
  const stored: unknown = JSON.parse(text)
  const entries = isRecord(stored) ? Object.entries(stored) : []
  return Object.fromEntries(
    entries
      .map(([key, name]) => [Number(key), typeof name === 'string' ? cutVariantName(name) : ''] as const)
      .filter(([index, name]) => Number.isInteger(index) && index > 0 && name),
  )
}

export function loadVariantNames(key: string, storage: Pick<Storage, 'getItem'> = localStorage): VariantNames {
  try {
    return parseNames(storage.getItem(key) ?? '{}')
  } catch {
    return {}
  }
}

export function saveVariantNames(
  key: string,
  names: VariantNames,
  storage: Pick<Storage, 'setItem'> = localStorage,
): void {
  try {
    storage.setItem(key, JSON.stringify(names))
  } catch (failure) {
    console.warn('[mix-preview] 片名未能保存', failure)
  }
}

/**
 * An empty name gives the variant its default one again; variants that were not renamed keep theirs. The default one
 * is never kept as a name, so that it follows the language.
 */
export function mergeVariantNames(names: VariantNames, renamed: readonly RenamedVariant[]): VariantNames {
  const merged: Record<number, string> = { ...names }
  for (const { index, name } of renamed) {
    if (name && name !== defaultVariantName(index)) merged[index] = name
    else delete merged[index]
  }
  return merged
}
