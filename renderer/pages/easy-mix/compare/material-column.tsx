/*
 * Shows the material chosen for a shot, a rail of all its materials and a filmstrip to seek in.
 * The parent owns the selection: pager and rail only report a wish through `onSelect`, and the
 * answer comes back as `shown` and `selectedId`. Playback runs through the shared `films`, to
 * which the video element is attached and whose time moves the filmstrip. A removal passes from
 * the rail through a confirm dialog to the column, which settles playback and selection before it
 * tells the parent.
 */
import { X } from 'lucide-react'
import { useCallback, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { usePlayable } from '../../../playback/controls/use-playable'
import type { FilmsInStep } from '../../../playback/in-step/films-in-step'
import { SpriteFilmstripTrack } from '../../../playback/stills/filmstrip'
import { classNames } from '../../../ui/kit/class-names'
import type { EasyMixLocalVideo } from '../document/records'
import { shotSeconds } from '../document/shot-texts'
import type { ShotComparePanelProps } from './compare-panel-props'
import { CompareStage } from './compare-stage'
import './material-column.css'
import { Pager } from './pager'

interface MaterialColumnProps extends ShotComparePanelProps {
  films: FilmsInStep
  /**
   * Can differ from `selectedId`: the panel falls back to the first playable material when the
   * selected one can't be played, and passes none when no material can.
   */
  shown?: EasyMixLocalVideo
  selectedId?: string
  onSelect: (materialId: string | undefined) => void
}

const PAGER_IDS = {
  previous: 'easy-mix-compare-prev-local',
  next: 'easy-mix-compare-next-local',
  count: 'easy-mix-compare-locals-count',
}

export function MaterialColumn({ films, shown, selectedId, onSelect, ...props }: MaterialColumnProps) {
  const { localVideos, dropHover = false, showDropFlyRail = false } = props
  const { t } = useI18n()
  // Caps the filmstrip below: beside a shot of 4 s, a material of 10 s offers only its first 4000
  // ms, while one of 3 s ends at 3000.
  const shotMs = Math.round(shotSeconds(props) * 1000)
  // With no material, or a duration of 0, this gives 0.05 s, so that `films` and the stage get a
  // length above zero.
  const length = Math.max(0.05, shown?.durationSeconds ?? 0)
  // React detaches and calls a ref callback again whenever its identity changes, and this
  // component renders anew with each new time. Keeping the identity leaves the video attached
  // until `films` or `length` changes.
  const attach = useCallback(
    (video: HTMLVideoElement) => films.attach(video, { length, isBeside: true }),
    [films, length],
  )
  // Seconds since the start of the shot. The filmstrip takes milliseconds, so 1.5 becomes 1500,
  // held at `shotMs` at most.
  const time = usePlayable(films, ({ time }) => time)
  // An id that isn't in the list gives -1; the floor of 0 makes the pager count from the first
  // material then.
  const index = Math.max(
    0,
    localVideos.findIndex(({ id }) => id === (selectedId ?? shown?.id)),
  )
  // Gives a handler only where a material stands, because the pager turns a button off when it has
  // none. With three materials and index 2, place 3 is empty, so "next" is off; at index 0, place
  // -1 does the same for "previous".
  const selectAt = (place: number) => {
    const video = localVideos[place]
    return video && (() => onSelect(video.id))
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a column
    <div
      role="group"
      aria-label={t('easyMixCompare.materialLabel')}
      className={classNames('easy-mix-compare__column easy-mix-compare__mix-block', dropHover && 'is-over')}
      onDragOver={props.onMixDragOver}
      onDragLeave={props.onMixDragLeave}
      onDrop={props.onMixDrop}
    >
      <header className="easy-mix-compare__head">
        {localVideos.length > 0 ? (
          <Pager
            previous={t('easyMixCompare.prevMaterial')}
            next={t('easyMixCompare.nextMaterial')}
            onPrevious={selectAt(index - 1)}
            onNext={selectAt(index + 1)}
            testIds={PAGER_IDS}
          >
            {t('easyMixCompare.materialIndex', { index: index + 1, total: localVideos.length })}
          </Pager>
        ) : (
          <span>{t('easyMixCompare.materialLabel')}</span>
        )}
      </header>
      <div className="easy-mix-compare__materials">
        {shown ? (
          <CompareStage {...{ films, length }} onShrink={() => !props.splitConfirming && props.onClose()}>
            <video key={shown.id} ref={attach} src={shown.playUrl} muted playsInline preload="auto" />
            {dropHover && <span className="easy-mix-stage__drop">{t('easyMixCompare.releaseToAdd')}</span>}
          </CompareStage>
        ) : (
          <p className={classNames('easy-mix-compare__hint', dropHover && 'is-over')} aria-live="polite">
            {t(dropHover ? 'easyMixCompare.releaseToAdd' : 'easyMixCompare.dragFromRight')}
          </p>
        )}
        {(localVideos.length > 0 || showDropFlyRail) && (
          <MaterialsRail
            videos={localVideos}
            selectedId={selectedId}
            onSelect={onSelect}
            onRemove={(id) => {
              // Runs before the parent drops the record: playback stops while the element is still
              // there, and the cleared wish lets the panel settle on another material. Removing
              // one that isn't selected leaves the selection as it is.
              if (id === selectedId) {
                films.pause()
                onSelect(undefined)
              }
              props.onRemoveLocal(id)
            }}
          />
        )}
      </div>
      <SpriteFilmstripTrack
        rangeEndMs={Math.min(shotMs, Math.round((shown?.durationSeconds ?? 0) * 1000))}
        currentTimeMs={Math.min(shotMs, time * 1000)}
        spriteUrl={shown?.spriteUrl}
        indexJson={shown?.indexJson}
        onSeekBegin={() => films.pause()}
        onSeekMs={(timeMs) => films.seek(timeMs / 1000)}
      />
    </div>
  )
}

interface MaterialsRailProps {
  videos: readonly EasyMixLocalVideo[]
  selectedId?: string
  onSelect: (materialId: string) => void
  onRemove: (materialId: string) => void
}

function MaterialsRail({ videos, selectedId, onSelect, onRemove }: MaterialsRailProps) {
  const { t } = useI18n()
  // The material whose removal is being asked about, or undefined while the dialog is closed. It
  // holds the whole record because the dialog shows the name, and `onRemove` runs only once the
  // dialog is confirmed.
  const [removing, setRemoving] = useState<EasyMixLocalVideo>()
  return (
    <div className="easy-mix-compare__locals-rail" data-testid="easy-mix-compare-locals-rail">
      <ul className="easy-mix-compare__locals-rail-scroll scroll" data-testid="easy-mix-compare-locals-strip">
        {videos.map((video, index) => (
          <li key={video.id}>
            <button
              type="button"
              className={classNames('easy-mix-compare__locals-rail-select', video.id === selectedId && 'is-selected')}
              aria-pressed={video.id === selectedId}
              title={`${index + 1}. ${video.name}`}
              style={video.coverUrl ? { backgroundImage: `url(${JSON.stringify(video.coverUrl)})` } : undefined}
              onClick={() => onSelect(video.id)}
            >
              {!video.coverUrl && index + 1}
            </button>
            <button
              type="button"
              className="easy-mix-material__remove"
              title={t('easyMixCompare.remove')}
              aria-label={t('easyMixCompare.removeMaterial')}
              onClick={() => setRemoving(video)}
            >
              <X className="i i-12" />
            </button>
          </li>
        ))}
        <li className="easy-mix-compare__locals-rail-hint">{t('easyMixCompare.dragFromRightShort')}</li>
      </ul>
      {removing && (
        <ConfirmDialog
          width="420px"
          title={t('easyMixCompare.deleteMaterialTitle')}
          confirmLabel={t('common.delete')}
          onClose={() => setRemoving(undefined)}
          onConfirm={() => {
            onRemove(removing.id)
            setRemoving(undefined)
          }}
        >
          {removing.name
            ? t('easyMixCompare.deleteMaterialConfirm', { name: removing.name })
            : t('easyMixCompare.deleteMaterialConfirmGeneric')}
        </ConfirmDialog>
      )}
    </div>
  )
}
