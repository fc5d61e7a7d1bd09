/*
 * Builds the narrow rail at the left edge as a layout tree. Items are placed by index from the
 * top, two more are placed from the bottom up, and a stretch marked `navSpace` fills what is left
 * between them. The item of the current page gets another frame name and no tip.
 */
import type { Translate } from '../../../i18n/locale'
import type { LayoutNode } from '../../../ui/layout-tree/layout-node'
import { frame, icon, text } from './nodes'

const HEIGHT = 852
const ITEM_HEIGHT = 49
const STEP = ITEM_HEIGHT + 4
const EDGE = 10

export function navigationRail(t: Translate): LayoutNode {
  const soon = { tip: t('aiFilm.slot.comingSoon') }
  const item = (y: number, svgKey: string, label: string, isHere = false) =>
    frame(
      isHere ? 'rail-item-here' : 'rail-item',
      [4, y, 56, ITEM_HEIGHT],
      [icon(svgKey, 20), text('label', label)],
      isHere ? {} : soon,
    )
  const place = (index: number) => EDGE + index * STEP
  const spaceTop = place(6)
  // Leaves room for two items and the lower edge: 852 - 116 + 53 - 49 = 740. The items at 740 and
  // 793 then end at 842, 10 above the bottom.
  const spaceEnd = HEIGHT - place(2) + STEP - ITEM_HEIGHT
  return frame(
    'nav-rail',
    [0, 92, 64, HEIGHT],
    [
      item(place(0), '新建对话', t('scriptAssistant.newChat')),
      item(place(1), 'AI对话', t('aiEditor.design.chat'), true),
      item(place(2), 'AI智能体', t('aiEditor.design.agents')),
      item(place(3), '历史对话', t('scriptAssistant.history')),
      item(place(4), '风险词', t('aiEditor.design.riskWords')),
      item(place(5), '知识库', t('aiEditor.design.knowledge')),
      frame('space', [0, spaceTop, 64, spaceEnd - spaceTop], [], { navSpace: true }),
      item(spaceEnd, '键盘简介', t('app.shortcuts')),
      item(spaceEnd + STEP, '帮助中心', t('aiEditor.design.help')),
    ],
    { id: '5:22' },
  )
}
