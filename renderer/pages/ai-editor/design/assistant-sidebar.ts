/*
 * Builds the layout tree of the chat column: a head, a knowledge choice, a welcome text, feature
 * cards, a row of tools and an empty frame for the chat field. The direct children stand at fixed
 * places in design units inside a 361 x 852 frame. The nodes bring no click handlers; the editor
 * screen finds them by id, fills COMPOSER_ID with the real composer and hides CHAT_HIDDEN_NODE_IDS
 * once a conversation has begun.
 */
import './assistant-sidebar.css'
import type { Translate } from '../../../i18n/locale'
import type { LayoutNode } from '../../../ui/layout-tree/layout-node'
import { frame, icon, part, text } from './nodes'

/** Where the page puts its chat. */
export const COMPOSER_ID = '6:1089'
/** They make room for the conversation once there is one. */
export const CHAT_HIDDEN_NODE_IDS = ['5:62', '5:240', '5:251', '5:262', '6:1092']

const EDGE = 12
/**
 * Two cards and the gap between them fill a card row exactly: 164 + 8 + 164 = 336.
 */
const CARD_WIDTH = 164
const CARD_HEIGHT = 90
const GAP = 8

export function assistantSidebar(t: Translate): LayoutNode {
  const soon = { tip: t('aiFilm.slot.comingSoon') }
  // `place` is the column, 0 or 1; the second card starts at 1 * (164 + 8) = 172.
  const card = (place: number, svgKey: string, title: string, hint: string) =>
    frame(
      'feature-card',
      [place * (CARD_WIDTH + GAP), 0, CARD_WIDTH, CARD_HEIGHT],
      [icon(svgKey, 18), text('title', title), text('hint', hint)],
      soon,
    )
  // Rows lie 98 apart, at 196, 294 and 392. The last ends at 482, one gap above the room at 490. A
  // new row needs its id in CHAT_HIDDEN_NODE_IDS too, or it stays on the screen beside the
  // conversation.
  const cards = (id: string, row: number, children: LayoutNode[]) =>
    frame('feature-cards', [EDGE, 196 + row * (CARD_HEIGHT + GAP), 336, CARD_HEIGHT], children, { id })
  const tool = (label: string, more: LayoutNode[] = []) => part('tool', [text('label', label), ...more], soon)
  return frame(
    'assistant',
    [64, 92, 361, 852],
    [
      frame(
        'assistant-head',
        [EDGE, 10, 336, 36],
        [
          part('avatar', [icon('AIGC素材产生', 18)]),
          text('title', t('scriptAssistant.title')),
          text('model', t('aiEditor.design.model')),
        ],
      ),
      frame(
        'knowledge-choice',
        [EDGE, 58, 336, 32],
        [icon('知识库', 14), text('label', t('aiEditor.design.noKnowledge')), icon('脚本创作-下拉', 14)],
        soon,
      ),
      frame(
        'welcome',
        [EDGE, 126, 336, 58],
        [text('title', t('scriptAssistant.welcome')), text('hint', t('aiEditor.design.welcomeHint'))],
        { id: '5:62' },
      ),
      cards('5:240', 0, [
        card(0, 'AI模板', t('aiEditor.design.template'), t('aiEditor.design.templateHint')),
        card(1, '复制轨道', t('aiEditor.design.copyHit'), t('aiEditor.design.copyHitHint')),
      ]),
      cards('5:251', 1, [
        card(0, '解析台词', t('aiEditor.design.readLines'), t('aiEditor.design.readLinesHint')),
        card(1, '文字', t('aiEditor.design.textGroup'), t('aiEditor.design.textGroupHint')),
      ]),
      cards('5:262', 2, [card(0, '批量仿写', t('aiEditor.rewrite'), t('aiEditor.design.rewriteHint'))]),
      frame('room', [EDGE, 490, 336, 120], [], { id: '6:1092' }),
      frame(
        'tools',
        [EDGE, 618, 340, 28],
        [
          tool(t('aiEditor.design.template')),
          tool(t('aiEditor.design.copyHit')),
          tool(t('aiEditor.design.readLines')),
          tool(t('mixCloud.more'), [icon('脚本创作-下拉', 12)]),
        ],
      ),
      frame('textarea(chat-input)', [EDGE, 664, 348, 171], [], { id: COMPOSER_ID }),
    ],
    { id: '5:23', navSibling: true },
  )
}
