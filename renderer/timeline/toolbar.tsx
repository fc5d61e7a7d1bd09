import {
  BrushCleaning,
  type LucideIcon,
  Redo2,
  Rows2,
  Rows3,
  Rows4,
  Trash2,
  Undo2,
  ZoomIn,
  ZoomOut,
} from 'lucide-react'
import { memo, useSyncExternalStore } from 'react'
import type { TrackHeightMode } from '../../common/records/mix-project'
import { useI18n } from '../i18n/locale'
import type { I18nKey } from '../i18n/translate'
import { setTrackHeightMode } from '../model/commands/track-heights'
import { MAX_PIXELS_PER_SECOND, MIN_PIXELS_PER_SECOND } from '../model/document/timeline-layout'
import { TRACK_HEIGHT_MODES, trackHeightModeOf } from '../model/document/track-height'
import { Menu, MenuItem } from '../ui/kit/menu'
import { PreviewAxisIcon, SplitIcon, TrimLeftIcon, TrimRightIcon } from '../ui/kit/own-icons'
import { RangeSlider } from '../ui/kit/range-slider'
import { perform, type TimelineActionId, timelineAction } from './actions'
import { selectedPlaces } from './editing/selected-clips'
import { type Editor, useEditorView } from './state/editor'
import './toolbar.css'

interface ToolProps {
  editor: Editor
  id: TimelineActionId
  tip: I18nKey
  icon: LucideIcon | typeof SplitIcon
  pressed?: boolean
}

/** Whether an action is possible may depend on the playhead, which draws nothing: only another answer does. */
function Tool({ editor, id, tip, icon: Icon, pressed }: ToolProps) {
  const { t } = useI18n()
  const action = timelineAction(id)
  const refusal = useSyncExternalStore(editor.watch, () => action.refusal?.(editor))
  const text = refusal ? `${t(tip)} · ${t(refusal)}` : t(tip)
  return (
    <button
      type="button"
      className="ib"
      aria-label={t(tip)}
      aria-disabled={!!refusal}
      aria-pressed={pressed}
      data-instant-tip={text}
      data-instant-tip-side="top"
      onClick={() => refusal || perform(editor, action)}
    >
      <Icon className="i" />
    </button>
  )
}

const HEIGHT_ICONS: Record<TrackHeightMode, LucideIcon> = { large: Rows2, medium: Rows3, small: Rows4 }

function TrackHeightMenu({ editor }: { editor: Editor }) {
  const { t } = useI18n()
  const mode = useEditorView(editor, ({ state }) => trackHeightModeOf(state.project))
  const Icon = HEIGHT_ICONS[mode]
  const title = t('timeline.trackHeight.title')
  const trigger = (
    <button type="button" className="ib" aria-label={title} data-instant-tip={title} data-instant-tip-side="top">
      <Icon className="i" />
    </button>
  )
  return (
    <Menu trigger={trigger} label={title} align="end" className="timeline-toolbar__heights">
      {TRACK_HEIGHT_MODES.map((choice) => {
        const ChoiceIcon = HEIGHT_ICONS[choice]
        return (
          <MenuItem
            key={choice}
            selected={choice === mode}
            icon={<ChoiceIcon className="i" />}
            onSelect={() => editor.edit((project) => setTrackHeightMode(project, choice))}
          >
            {t(`timeline.trackHeight.mode.${choice}`)}
          </MenuItem>
        )
      })}
    </Menu>
  )
}

/** Equal steps of the slider zoom by equal factors. */
const ZOOM_STEPS = 100
const ZOOM_RANGE = Math.log(MAX_PIXELS_PER_SECOND / MIN_PIXELS_PER_SECOND)
const toStep = (pixelsPerSecond: number): number =>
  Math.round((Math.log(pixelsPerSecond / MIN_PIXELS_PER_SECOND) / ZOOM_RANGE) * ZOOM_STEPS)
const toScale = (step: number): number => MIN_PIXELS_PER_SECOND * Math.exp((step / ZOOM_STEPS) * ZOOM_RANGE)

function ZoomSlider({ editor }: { editor: Editor }) {
  const { t } = useI18n()
  const step = useEditorView(editor, ({ state }) => toStep(state.pixelsPerSecond))
  return (
    <RangeSlider
      className="timeline-toolbar__zoom"
      aria-label={t('timeline.toolbar.zoomAria')}
      value={step}
      max={ZOOM_STEPS}
      onValueChange={(next) => editor.viewport.zoomTo(toScale(next))}
    />
  )
}

function SelectionHint({ editor }: { editor: Editor }) {
  const { t } = useI18n()
  const count = useEditorView(editor, () => selectedPlaces(editor).length)
  return (
    count > 1 && <span className="timeline-toolbar__hint cut">{t('timeline.toolbar.selectionHint', { count })}</span>
  )
}

export const Toolbar = memo(function Toolbar({ editor }: { editor: Editor }) {
  const { t } = useI18n()
  const hasAxis = useEditorView(editor, (view) => view.hasPreviewAxis)
  return (
    <div className="timeline-toolbar" role="toolbar" aria-label={t('mixShortcut.group.timeline')}>
      <Tool editor={editor} id="undo" tip="timeline.toolbar.undoTip" icon={Undo2} />
      <Tool editor={editor} id="redo" tip="timeline.toolbar.redoTip" icon={Redo2} />
      <hr />
      <Tool editor={editor} id="split" tip="timeline.toolbar.splitTip" icon={SplitIcon} />
      <Tool editor={editor} id="trim-left" tip="timeline.toolbar.trimLeftTip" icon={TrimLeftIcon} />
      <Tool editor={editor} id="trim-right" tip="timeline.toolbar.trimRightTip" icon={TrimRightIcon} />
      <Tool editor={editor} id="delete" tip="timeline.toolbar.deleteClip" icon={Trash2} />
      <hr />
      <button
        type="button"
        className="timeline-toolbar__arrange"
        aria-label={t('timeline.toolbar.arrange')}
        data-instant-tip={t('toolbar.arrangeHint')}
        data-instant-tip-side="top"
        onClick={() => editor.surroundings.page.onArrange?.()}
      >
        <BrushCleaning className="i" />
        <span>{t('timeline.toolbar.arrange')}</span>
      </button>
      <span className="timeline-toolbar__gap" />
      <SelectionHint editor={editor} />
      <Tool
        editor={editor}
        id="toggle-preview-axis"
        tip="timeline.toolbar.previewAxisTip"
        icon={PreviewAxisIcon}
        pressed={hasAxis}
      />
      <TrackHeightMenu editor={editor} />
      <hr />
      <Tool editor={editor} id="zoom-out" tip="timeline.toolbar.zoomOut" icon={ZoomOut} />
      <ZoomSlider editor={editor} />
      <Tool editor={editor} id="zoom-in" tip="timeline.toolbar.zoomIn" icon={ZoomIn} />
    </div>
  )
})
