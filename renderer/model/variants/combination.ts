// A combination is a number whose digits each choose among the options of one place, least significant first.
// There are easily more combinations than a double can count.

export const productOf = (radices: readonly number[]): bigint =>
  radices.reduce((product, radix) => product * BigInt(radix), 1n)

export function decodeCombination(index: bigint, radices: readonly number[]): number[] {
  let rest = index
  return radices.map((radix) => {
    const digit = Number(rest % BigInt(radix))
    rest /= BigInt(radix)
    return digit
  })
}

export const encodeCombination = (digits: readonly number[], radices: readonly number[]): bigint =>
  radices.reduceRight((index, radix, place) => index * BigInt(radix) + BigInt(digits[place] ?? 0), 0n)
