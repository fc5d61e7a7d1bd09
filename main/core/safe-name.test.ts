import { expect, test } from 'vitest'
import { safeFileName } from './safe-name'

test.each([
  ['../../a/b:c.mp4', '_.._a_b_c.mp4'],
  [' 新品\n上市? ', '新品_上市_'],
  ['...', '片'],
  [undefined, '片'],
  [`${'长'.repeat(300)}.mp4`, `${'长'.repeat(78)}.mp4`],
  [`${'x'.repeat(300)}.mp4`, `${'x'.repeat(116)}.mp4`],
])('names from outside become local ones %#', (name, safe) => expect(safeFileName(name, '片')).toBe(safe))
