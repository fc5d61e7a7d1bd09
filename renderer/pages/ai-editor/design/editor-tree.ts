import type { Translate } from '../../../i18n/locale'
import type { LayoutNode } from '../../../ui/layout-tree/layout-node'
import { assistantSidebar } from './assistant-sidebar'
import { navigationRail } from './navigation-rail'
import { frame, icon, part, text } from './nodes'
import { scriptContent } from './script-content'

export const DESIGN_WIDTH = 1440
export const DESIGN_HEIGHT = 950
/** The design shows browser tabs here; the window's own title bar takes their place. */
export const TAB_BAR_HEIGHT = 42

export const ROW_COUNT_ID = '14:2'

/** The tabs that the design shows around the page. They are never drawn. */
const browserTabs = (t: Translate) =>
  frame(
    'tab-bar(browser)',
    [0, 0, DESIGN_WIDTH, TAB_BAR_HEIGHT],
    [
      icon('home', 14),
      text('label', t('pageTitle.aiEditor'), { navTarget: 'ai-editor' }),
      text('label', t('pageTitle.mixEdit'), { navTarget: 'mix-edit' }),
      text('label', t('pageTitle.mixPreview'), { navTarget: 'mix-preview' }),
    ],
    { id: '14:15' },
  )

const middleBar = (t: Translate) =>
  frame(
    'middle-bar',
    [0, TAB_BAR_HEIGHT, DESIGN_WIDTH, 50],
    [
      text('row-count', '', { id: ROW_COUNT_ID }),
      text('save-state', t('aiEditor.design.notSaved')),
      part('create-script', [text('label', t('aiEditor.design.createScript'))], { tip: t('aiFilm.slot.comingSoon') }),
    ],
    { id: '14:1' },
  )

/** The script editor as it was designed, at 1440 x 950. The page hangs its behaviour on the ids. */
export const editorTree = (t: Translate): LayoutNode =>
  frame(
    'script-editor',
    [0, 0, DESIGN_WIDTH, DESIGN_HEIGHT],
    [browserTabs(t), middleBar(t), navigationRail(t), assistantSidebar(t), scriptContent(t)],
    { id: '5:2', clipsContent: true },
  )
