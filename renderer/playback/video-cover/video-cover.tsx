/*
 * Draws the card of one film: the cover image if there is one, else a still frame of the film,
 * else an empty slot. Side actions, centre actions and a play button lie on top of that picture.
 * The side actions come either as a list or as single props and are brought into one list before
 * drawing. The play button sets the `previewing` state, which opens the modal on the same media
 * address. Closing the modal clears that state and puts the still frame back.
 */
import { type MouseEvent, type ReactNode, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { CoverPlayButton } from './cover-play-button'
import { InspirePreviewModal } from './preview-modal'
import { PlayPlusIcon, SideDownloadIcon } from './side-icons'
import { ThemeButton } from './theme-button'
import './video-cover.css'

interface CoverAction {
  /**
   * React key, so it has to be unique within its list. For a centre action it also ends the test
   * id: "save" gives "cover-center-action-save".
   */
  key: string
  label: string
  /**
   * Read out in place of the label; without it the label is used.
   */
  ariaLabel?: string
  /**
   * A side action without an icon gets the download or the play-plus icon, a centre action gets
   * none.
   */
  icon?: ReactNode
  /**
   * Disables the button for as long as it is true.
   */
  busy?: boolean
  onClick: () => void
}

export interface InspireSideAction extends CoverAction {
  /** "download" picks the download icon. */
  kind?: string
  /**
   * Picks the class `is-always` over `is-hover`.
   */
  alwaysVisible?: boolean
  testId?: string
}

export interface InspireCenterAction extends CoverAction {
  variant?: 'primary' | 'secondary'
}

export interface InspireVideoCoverProps {
  mediaUrl: string
  /**
   * Goes before the still frame; an empty string counts as no cover.
   */
  coverUrl?: string
  previewTitle?: string
  /** The short way to one side action; `sideActions` goes before it. */
  sideLabel?: string
  sideAriaLabel?: string
  sideKind?: string
  sideIcon?: ReactNode
  sideBusy?: boolean
  sideAlwaysVisible?: boolean
  onSideClick?: () => void
  sideActions?: readonly InspireSideAction[]
  centerActions?: readonly InspireCenterAction[]
  /**
   * On by default, but a blank `mediaUrl` hides the button all the same.
   */
  showPlayButton?: boolean
  className?: string
  cardClassName?: string
  testId?: string
}

/** The time of the frame that stands for a film without a cover. */
const STILL_SECONDS = 0.1

/**
 * Keeps a click on an action from bubbling to click handlers around the card. The action itself
 * gets no event.
 */
const withoutCard = (action: () => void) => (event: MouseEvent) => {
  event.stopPropagation()
  action()
}

function sideActionsOf(props: InspireVideoCoverProps): readonly InspireSideAction[] {
  // An empty list counts as none, so `[]` together with `sideLabel` and `onSideClick` still gives
  // the single action.
  if (props.sideActions?.length) return props.sideActions
  const { sideLabel: label, onSideClick: onClick } = props
  // A button needs both a label and a handler; an empty label also means no button.
  if (!label || !onClick) return []
  // The label doubles as the key, which is enough in a list of one. This form carries no test id.
  return [
    {
      key: label,
      label,
      onClick,
      ariaLabel: props.sideAriaLabel,
      kind: props.sideKind,
      icon: props.sideIcon,
      busy: props.sideBusy,
      alwaysVisible: props.sideAlwaysVisible,
    },
  ]
}

export function InspireVideoCover(props: InspireVideoCoverProps) {
  const { mediaUrl, coverUrl, previewTitle, centerActions = [], showPlayButton = true } = props
  const { t } = useI18n()
  // Stays null while a cover image or the empty slot is drawn, hence the checks in `closePreview`.
  const still = useRef<HTMLVideoElement>(null)
  const [previewing, setPreviewing] = useState(false)
  const sideActions = sideActionsOf(props)
  // An address of spaces only counts as missing: it gives neither a still frame nor a play button.
  const playable = mediaUrl.trim() !== ''

  const closePreview = () => {
    setPreviewing(false)
    still.current?.pause()
    // Seeks the card's own film back to the frame it showed at first, 0.1 seconds in.
    if (still.current) still.current.currentTime = STILL_SECONDS
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a card in lists that are laid out as grids
    <article
      role="listitem"
      className={classNames('home-inspire__card', props.cardClassName)}
      data-testid={props.testId}
    >
      <div
        className={classNames('home-inspire__video home-work-thumb', props.className)}
        data-previewing={previewing || undefined}
      >
        {coverUrl ? (
          <img src={coverUrl} alt="" draggable={false} />
        ) : playable ? (
          <video
            ref={still}
            src={mediaUrl}
            muted
            playsInline
            preload="metadata"
            onLoadedMetadata={(event) => {
              // The seek waits for the metadata, since the film's length and size are known from
              // then on. The film is never started here; seeking alone brings up the frame.
              event.currentTarget.currentTime = STILL_SECONDS
            }}
          />
        ) : (
          <EmptyCoverArt />
        )}
        {sideActions.length > 0 && (
          <fieldset className="home-inspire__side" aria-label={t('inspireCover.actionsAria')}>
            {sideActions.map((action) => (
              <button
                key={action.key}
                type="button"
                className={classNames('home-inspire__side-item', action.alwaysVisible ? 'is-always' : 'is-hover')}
                aria-label={action.ariaLabel ?? action.label}
                data-testid={action.testId}
                disabled={action.busy}
                onClick={withoutCard(action.onClick)}
              >
                {action.icon ?? (action.kind === 'download' ? <SideDownloadIcon /> : <PlayPlusIcon />)}
                <span className="home-inspire__side-label">{action.label}</span>
              </button>
            ))}
          </fieldset>
        )}
        {centerActions.length > 0 && (
          <fieldset
            className="home-work-thumb__overlay home-work-thumb__overlay--center"
            aria-label={t('inspireCover.actionsAria')}
          >
            {centerActions.map((action) => (
              <ThemeButton
                key={action.key}
                size="overlay"
                variant={action.variant}
                disabled={action.busy}
                aria-label={action.ariaLabel ?? action.label}
                data-testid={`cover-center-action-${action.key}`}
                onClick={withoutCard(action.onClick)}
              >
                {action.icon}
                {action.label}
              </ThemeButton>
            ))}
          </fieldset>
        )}
        {playable && showPlayButton && <CoverPlayButton onPlay={() => setPreviewing(true)} />}
      </div>
      <InspirePreviewModal open={previewing} src={mediaUrl} title={previewTitle} onClose={closePreview} />
    </article>
  )
}

/** An empty film slot with the playhead waiting in it. */
export function EmptyCoverArt() {
  // The colours are CSS variables, so the drawing follows the styles around it, and screen readers
  // skip it.
  return (
    <div className="home-inspire__empty-cover">
      <svg viewBox="0 0 60 60" fill="none" aria-hidden="true">
        <rect
          x="14"
          y="8"
          width="32"
          height="44"
          rx="5"
          stroke="var(--ui-line-hover)"
          strokeWidth="1.5"
          strokeDasharray="4 4"
        />
        <path d="M30 4v52" stroke="var(--glow)" strokeWidth="2" strokeLinecap="round" />
        <path d="M25.5 2h9v4.5L30 10.5 25.5 6.5z" fill="var(--glow)" />
      </svg>
    </div>
  )
}
