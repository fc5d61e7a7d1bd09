/*
 * Builds the layout tree of the script area: headings, pane switches, a table of three shots and
 * the footer that adds a row. It also exports the ids and cell names by which other modules reach
 * into that tree. The editor screen hangs clicks on some ids and replaces each row by a live one,
 * while the row copies take the third row as their template. An id or name changed in only one
 * place would cut such a link without any type error.
 */
import './script-content.css'
import type { Translate } from '../../../i18n/locale'
import type { LayoutNode, LayoutPaint } from '../../../ui/layout-tree/layout-node'
import { frame, icon, part, text } from './nodes'

/**
 * The keys are the values of the session's `pane`; a click on either node sets the matching one.
 */
export const PANE_IDS = { table: '8:8', script: '8:11' } as const
export const BATCH_REWRITE_ID = '5:188'
export const ADD_ROW_ID = '5:173'
/**
 * The screen injects the copied rows into this node as further children, so they have to lie in
 * its coordinates.
 */
export const TABLE_BODY_ID = '8:19'
/** Rows beyond the third are copies of this one. */
export const TEMPLATE_ROW_ID = '5:161'
/**
 * In these lists the position is the row index, so each needs one id for every designed row. Past
 * the end a lookup gives undefined, and `rowIds` then makes up an id of its own.
 */
export const LABEL_CELL_IDS = ['5:139', '8:30', '8:38']
export const LINE_CELL_IDS = ['5:148', '8:70', '8:75']
export const SCENE_CELL_IDS = ['5:220', '8:84', '8:91']
export const DESIGN_ROW_IDS = ['5:137', '5:149', TEMPLATE_ROW_ID]
/** The names of the cells in the design; copies are told apart by them. */
export const LABEL_CELL = '标签'
/**
 * copyNode compares node names with these three constants, so a cell that is to be editable in
 * copied rows has to be named by one of them.
 */
export const LINE_CELL = '话术条目'
export const SCENE_CELL = '备注提示'

const GREY = 0.8588235378265381
/**
 * Shared with the copied rows, so that their dividers look like those of the designed ones.
 */
export const ROW_DIVIDER_STROKE: LayoutPaint = {
  type: 'SOLID',
  color: { r: GREY, g: GREY, b: GREY },
  opacity: 1,
  visible: true,
}
const LINED: LayoutNode = { strokes: [ROW_DIVIDER_STROKE] }
/**
 * For cells with another column to their right; the last cell of the head and of each row goes
 * without it.
 */
const COLUMN: LayoutNode = { ...LINED, tableCol: true }
const ROW_HEIGHT = 219.67
/**
 * Each row starts about one unit below the end of the one before: 2 + 219.67 + 1 = 222.67.
 */
const ROW_TOPS = [2, 222.67, 443.33]

/**
 * The columns start at 0, 83, 200 and 752, as they do in tableRow. Move a column in both
 * functions, or the head no longer fits the cells below it.
 */
function tableHead(t: Translate): LayoutNode {
  const soon = { tip: t('aiFilm.slot.comingSoon') }
  return frame(
    'head',
    [0, 0, 971, 30],
    [
      frame('head-cell', [0, 0, 83, 30], [text('label', t('easyMix.col.index'))], COLUMN),
      frame('head-cell', [83, 0, 117, 30], [text('label', t('aiEditor.design.shotSize'))], COLUMN),
      frame(
        'head-cell',
        [200, 0, 552, 30],
        [
          text('label', t('aiEditor.design.lines')),
          part('batch-rewrite', [icon('AIGC素材产生', 12), text('label', t('batchRewrite.title'))], {
            id: BATCH_REWRITE_ID,
          }),
          part('head-tool', [text('label', t('riskWord.title'))], { id: '5:192', ...soon }),
          part(
            'head-tool',
            [text('label', t('aiEditor.design.simplified')), text('label', t('aiEditor.design.translate'))],
            { id: '5:198', ...soon },
          ),
        ],
        COLUMN,
      ),
      frame('head-cell', [752, 0, 220, 30], [text('label', t('aiEditor.design.picture'))]),
    ],
    { id: '5:130', tableHeader: true, ...LINED },
  )
}

/**
 * Builds designed row 0, 1 or 2; a higher index would find no top and no ids. The texts in the
 * label, line and scene cells are only the design's own: ScriptRow puts the live ones over them by
 * id. Rows 0 and 1 are marked as table rows with a divider, the last is not, so cloneTableRow sets
 * both on its copies itself.
 */
function tableRow(t: Translate, index: number): LayoutNode {
  const soon = { tip: t('aiFilm.slot.comingSoon') }
  return frame(
    'shot',
    [2, ROW_TOPS[index] ?? 0, 969, ROW_HEIGHT],
    [
      frame(
        'number-cell',
        [0, 0, 83, ROW_HEIGHT],
        [
          text(LABEL_CELL, `分镜${index + 1}`, { id: LABEL_CELL_IDS[index] }),
          text('hint', t('aiEditor.design.clickToEnter')),
          text('hint', t('aiEditor.design.shotName')),
        ],
        COLUMN,
      ),
      frame(
        'size-cell',
        [83, 0, 117, ROW_HEIGHT],
        [part('scene-choice', [text('label', t('aiEditor.design.chooseScene')), icon('脚本创作-下拉', 12)], soon)],
        COLUMN,
      ),
      frame(
        'line-cell',
        [200, 0, 552, ROW_HEIGHT],
        [
          frame(LINE_CELL, [18, 8, 486, 211.67], [], {
            type: 'TEXT',
            id: LINE_CELL_IDS[index],
            characters: t('aiEditor.linePlaceholder'),
          }),
          frame('length', [490, 192, 50, 18], [], { type: 'TEXT', characters: '≈ 0s' }),
        ],
        COLUMN,
      ),
      frame(
        'picture-cell',
        [752, 0, 217, ROW_HEIGHT],
        [
          text(SCENE_CELL, t('aiEditor.scenePlaceholder'), { id: SCENE_CELL_IDS[index] }),
          part('picture-upload', [icon('AI封面', 20), text('label', t('aiEditor.design.uploadPicture'))], soon),
        ],
      ),
    ],
    // The page draws the last row's line when another one follows.
    { id: DESIGN_ROW_IDS[index], ...(index < 2 && { tableRow: true, ...LINED }) },
  )
}

/**
 * The pane switches override width and height with undefined, which works because `frame` spreads
 * its last argument after the box. The three rows end at 443.33 + 219.67 = 663, inside the table
 * body's 665; rows beyond them need the copies' own places.
 */
export const scriptContent = (t: Translate): LayoutNode =>
  frame(
    'script',
    [425, 92, 1005, 852],
    [
      frame(
        'heads',
        [18, 4, 600, 40],
        [text('head-here', t('aiEditor.design.script')), text('head', t('aiEditor.design.textGroups'))],
      ),
      frame('rule', [0, 44, 1015, 1]),
      frame(
        'panes',
        [18, 53, 420, 32],
        [
          part('pane-here', [text('label', t('aiEditor.design.wholeScript'))], { id: PANE_IDS.table }),
          part('pane', [text('label', t('aiEditor.design.partScript'))], { id: PANE_IDS.script }),
        ],
        { id: '5:126', width: undefined, height: undefined },
      ),
      frame(
        'shots',
        [18, 94, 971, 695],
        [
          tableHead(t),
          frame('table-body', [0, 30, 973, 665], [tableRow(t, 0), tableRow(t, 1), tableRow(t, 2)], {
            id: TABLE_BODY_ID,
            cornerRadius: 8,
          }),
        ],
        { id: '5:129', cornerRadius: 8, clipsContent: true, ...LINED },
      ),
      frame('table-footer', [18, 797, 971, 40], [icon('添加', 16), text('label', t('trackLane.addShot'))], {
        id: ADD_ROW_ID,
      }),
    ],
    { id: '5:24' },
  )
