/*
 * Shows the source side of one shot: its still, its duration and the buttons to play, save or
 * delete it. While clips are being chosen, the side with the buttons goes away and the still
 * itself becomes a checkbox. The cell keeps no state; clicks and keys call `actions` with the
 * shot's id, and the new state comes back through the props.
 */
import { Check, CloudUpload, Play, Trash2 } from 'lucide-react'
import type { KeyboardEvent, MouseEvent } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { VideoFrameStill } from '../../../playback/stills/video-frame-still'
import { IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { shotSeconds } from '../document/shot-texts'
import type { ShotRowActions } from '../shots/shot-row-actions'
import type { RowRules } from './row-rules'
import './source-cell.css'

interface SourceCellProps {
  shot: TaskShot
  row: number
  rules: RowRules
  actions: ShotRowActions
  stillUrl?: string
  showsVideo: boolean
  isChosen: boolean
}

/**
 * For `onMouseDown` and `onClick` of the buttons: neither the press nor the click gets to handlers
 * on the elements around them.
 */
const stay = (event: MouseEvent) => event.stopPropagation()

/**
 * While `showsVideo` is false, the still gets no video URL and has only `stillUrl` to go by. Row 0
 * alone passes on the aspect ratio, since all rows show the same video and one report is enough.
 */
export function SourceCell({ shot, row, rules, actions, stillUrl, showsVideo, isChosen }: SourceCellProps) {
  const { t } = useI18n()
  const { shotId, noSourceVideo, startMs, sort } = shot
  const { layout, clipSaving, locked, videoUrl, aspectRatio } = rules
  // People see `sort`; `row` serves the test ids and tells which row is the first.
  const name = t('batchRewrite.shotIndex', { index: sort })
  const duration = formatClock(shotSeconds(shot))
  // False outside the choosing and for a shot without source video. Spreading `false` adds no
  // props, so the still is then a plain element without role, focus or handlers.
  const choice = clipSaving &&
    !noSourceVideo && {
      role: 'checkbox',
      tabIndex: 0,
      'aria-checked': isChosen,
      'aria-label': t('easyMix.clipSave.selectAria', { name }),
      onClick: () => actions.toggleClip(shotId),
      // A `div` with the role of a checkbox gets no clicks from the keyboard by itself, so Enter
      // and Space are handled here.
      onKeyDown: (event: KeyboardEvent) => {
        if (event.key !== 'Enter' && event.key !== ' ') return
        // Otherwise Space would also scroll the page.
        event.preventDefault()
        actions.toggleClip(shotId)
      },
    }
  return (
    <div className="easy-mix-cell easy-mix-source" data-testid={`easy-mix-orig-thumb-${row}`}>
      <div className={classNames('easy-mix-source__still', isChosen && 'is-chosen')} {...choice}>
        {noSourceVideo ? (
          <span className="easy-mix-source__none" data-testid={`easy-mix-orig-empty-${row}`}>
            {t('easyMix.col.noOrigVideo')}
          </span>
        ) : (
          <VideoFrameStill
            videoUrl={showsVideo ? videoUrl : undefined}
            stillUrl={stillUrl}
            timeMs={startMs}
            aspectRatio={aspectRatio}
            onMetadata={row === 0 ? (metadata) => actions.measured(metadata.aspectRatio) : undefined}
          />
        )}
        {choice && (
          <span className="easy-mix-source__check">{isChosen && <Check className="i i-14" aria-hidden="true" />}</span>
        )}
      </div>
      {!clipSaving && (
        <div className="easy-mix-source__side">
          {layout === 'wizard' && <b className="num">{sort}</b>}
          <span className="num">{duration}</span>
          <span className="easy-mix-source__tools">
            {!noSourceVideo && (
              <>
                <IconButton
                  label={t('easyMix.row.play')}
                  data-testid={`easy-mix-orig-play-${row}`}
                  onMouseDown={stay}
                  onClick={(event) => {
                    stay(event)
                    actions.compare(shotId)
                  }}
                >
                  <Play className="i" />
                </IconButton>
                <IconButton
                  label={t('easyMix.clipSave.item.save')}
                  data-testid={`easy-mix-orig-save-${row}`}
                  onMouseDown={stay}
                  onClick={(event) => {
                    stay(event)
                    actions.saveClip(shotId)
                  }}
                >
                  <CloudUpload className="i" />
                </IconButton>
              </>
            )}
            {!locked && (
              <IconButton
                label={t(rules.isOnlyShot ? 'easyMix.row.keepOneShot' : 'easyMix.row.deleteShot')}
                aria-label={t('easyMix.row.deleteShotAria', { name })}
                disabled={!rules.canDelete}
                data-testid={`easy-mix-orig-remove-${row}`}
                onClick={() => actions.askDeleteShot(shotId)}
              >
                <Trash2 className="i" />
              </IconButton>
            )}
          </span>
        </div>
      )}
    </div>
  )
}
