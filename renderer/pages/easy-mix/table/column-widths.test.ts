/*
 * Runs columnWidths on a list of cases, each a change to one base state. Only the widths named in
 * a case are compared.
 */
import { expect, test } from 'vitest'
import { columnWidths, type TableState } from './column-widths'

const table: TableState = {
  layout: 'wizard',
  tableWidth: 1000,
  aspectRatio: 9 / 16,
  comparing: false,
  noSource: false,
  clipSaving: false,
  widestLine: 300,
}

test('columns share the width of the table', () => {
  // In the first case the source column is 248 and the script is 300 + 52 = 352, which leaves 1000
  // - 248 - 352 = 400 for materials. With a line of 2000 the script stops at 1000 - 248 - 336 =
  // 416.
  const rows: [Partial<TableState>, Partial<ReturnType<typeof columnWidths>>][] = [
    [{}, { source: 248, script: 352, materials: 400, thumb: 101, sourceThumb: 101, splitter: 600 }],
    [{ tableWidth: 0 }, { source: 248, script: 352, materials: 200 }],
    [{ widestLine: 2000 }, { script: 416, materials: 336 }],
    [
      { widestLine: 2000, scriptWidth: 900 },
      { script: 592, materials: 160 },
    ],
    [{ comparing: true }, { source: 500, script: 0, materials: 500 }],
    [{ clipSaving: true }, { source: 600, sourceThumb: 146 }],
    [{ widestLine: 0 }, { script: 300, materials: 452 }],
    [{ aspectRatio: 16 / 9 }, { source: 248, thumb: 200 }],
    [
      { layout: 'pro-prep', aspectRatio: 16 / 9 },
      { source: 229, sourceThumb: 200 },
    ],
    [{ layout: 'pro-prep' }, { source: 220, script: 448, materials: 0, sourceThumb: 146 }],
    [{ layout: 'pro-prep', noSource: true }, { script: 668 }],
  ]
  for (const [changes, widths] of rows)
    expect(columnWidths({ ...table, ...changes }), JSON.stringify(changes)).toMatchObject(widths)
})
