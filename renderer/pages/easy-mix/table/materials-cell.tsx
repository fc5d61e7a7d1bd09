/*
 * Draws the cell with a shot's mixing materials: a checkbox for using the original video, a strip
 * of thumbnails and a hint to drop videos here. It keeps no state of its own. Drag events, the
 * checkbox and the buttons on a thumbnail all call the shared actions with the shot's id, and the
 * result comes back through the props.
 */
import { X } from 'lucide-react'
import { memo } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { CoverPlayButton } from '../../../playback/video-cover/cover-play-button'
import { Checkbox } from '../../../ui/kit/choices'
import { classNames } from '../../../ui/kit/class-names'
import type { EasyMixLocalVideo } from '../document/records'
import './materials-cell.css'
import type { ShotRowActions } from '../shots/shot-row-actions'

interface MaterialsCellProps {
  shot: TaskShot
  row: number
  actions: ShotRowActions
  splitting: boolean
  materials: readonly EasyMixLocalVideo[]
  /**
   * Shown as unchecked, and the checkbox disabled, when the shot has no source video, whatever the
   * value here.
   */
  usesOriginal: boolean
  /**
   * Brings the hint back with another text even when there are materials; otherwise it shows only
   * in an empty cell. The hint is a polite live region, so screen readers can announce the change.
   */
  isDropTarget: boolean
}

/**
 * splitting and usesOriginal are collected in state.
 */
export function MaterialsCell({ shot, row, actions, materials, isDropTarget, ...state }: MaterialsCellProps) {
  const { t } = useI18n()
  const { shotId, noSourceVideo } = shot
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a cell
    <div
      role="group"
      aria-label={t('easyMix.col.mix')}
      className={classNames('easy-mix-cell easy-mix-materials', isDropTarget && 'is-over')}
      data-testid={`easy-mix-ref-drop-${row}`}
      onDragOver={(event) => actions.dragOver(shotId, event)}
      onDragLeave={actions.dragLeave}
      onDrop={(event) => actions.drop(shotId, event)}
    >
      <Checkbox
        checked={state.usesOriginal && !noSourceVideo}
        disabled={state.splitting || noSourceVideo}
        data-testid={`easy-mix-use-original-${row}`}
        onCheckedChange={(isUsed) => actions.markOriginal(shotId, isUsed)}
      >
        {t('easyMix.useOriginal')}
      </Checkbox>
      {materials.length > 0 && (
        <ul className="easy-mix-materials__strip scroll">
          {materials.map((video) => (
            <Material key={video.id} {...{ shotId, video, actions }} />
          ))}
        </ul>
      )}
      {(materials.length === 0 || isDropTarget) && (
        <p className={classNames('easy-mix-materials__hint', isDropTarget && 'is-over')} aria-live="polite">
          {t(isDropTarget ? 'easyMix.dropToAdd' : 'easyMix.dragToMix')}
        </p>
      )}
    </div>
  )
}

interface MaterialProps {
  /**
   * Playing and removing need it beside the video's id, to tell the actions which shot is meant.
   */
  shotId: string
  video: EasyMixLocalVideo
  actions: ShotRowActions
}

/**
 * Skips rendering while shotId, video and actions are the same values as before. An actions object
 * created anew on each render would undo that for all thumbnails.
 */
const Material = memo(function Material({ shotId, video, actions }: MaterialProps) {
  const { t } = useI18n()
  // Without a coverUrl a text stands in for the picture. The picture itself isn't draggable, so
  // the browser doesn't start an image drag from it.
  const { id, name, coverUrl, durationSeconds } = video
  return (
    <li className="easy-mix-material" data-easy-mix-ref-mini={id} title={name}>
      {coverUrl ? <img src={coverUrl} alt="" draggable={false} loading="lazy" /> : t('easyMix.col.video')}
      <span className="tag tag--film corner corner--br">{formatClock(durationSeconds)}</span>
      <span className="easy-mix-material__play corner corner--bl">
        <CoverPlayButton
          playAriaLabel={t('easyMix.row.play')}
          playTestId={`easy-mix-ref-play-${id}`}
          onPlay={() => actions.compare(shotId, id)}
        />
      </span>
      <button
        type="button"
        className="easy-mix-material__remove"
        title={t('easyMix.dialog.deleteAsset.title')}
        aria-label={t('easyMix.row.deleteAssetAria', { name })}
        data-testid={`easy-mix-ref-remove-${id}`}
        onClick={() => actions.askDeleteMaterial(shotId, id)}
      >
        <X className="i i-12" />
      </button>
    </li>
  )
})
