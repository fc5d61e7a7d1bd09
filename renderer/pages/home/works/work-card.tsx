/*
 * Draws one work as a card: its cover with the buttons of the editors, its title, the number of
 * its films and its age. The card holds no menu of its own. A right click or the button with the
 * dots reports the work and a place to the shared menu state, which the view draws once for its
 * cards. Leaving the button starts the timer that closes the menu, and entering the menu stops it.
 */
import { Ellipsis } from 'lucide-react'
import { type MouseEvent, type Ref, useRef } from 'react'
import type { RemixWork } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { InspireVideoCover } from '../../../playback/video-cover/video-cover'
import { remixTaskTitle } from '../../../shell/remix-task-title'
import { PRO_ONLY_SOURCE_TYPE } from '../../../workbench/remix-modes'
import { useWorkbench } from '../../../workbench/workbench-provider'
import { formatTimeAgo } from './time-ago'
import type { WorkContextMenuState, WorkMenuPlace } from './use-work-context-menu'
import './work-card.css'

/**
 * Pixels between the button and the menu, on whichever side it opens.
 */
const MENU_GAP = 4

interface RemixWorkCardProps {
  work: RemixWork
  menu: WorkContextMenuState
}

/** A work with the ways into it: its editors over the picture, everything else in the menu of its view. */
export function RemixWorkCard({ work, menu }: RemixWorkCardProps) {
  const { t, fromChinese } = useI18n()
  const { sourceVideoFile: video, exportCount = 0 } = work
  const title = fromChinese(remixTaskTitle(work))
  const films = t('easyMix.work.exportCount', { count: exportCount })
  const age = formatTimeAgo(work.updateTime)
  const more = useRef<HTMLButtonElement>(null)
  // The opener is the button even after a right click, so the focus has an element to return to.
  const openMenu = (place: Omit<WorkMenuPlace, 'opener'>) => menu.open(work, { ...place, opener: more.current })
  const openAtPointer = (event: MouseEvent) => {
    event.preventDefault()
    // At the pointer there is nothing to keep clear of, so the menu may begin or end at the same
    // height.
    openMenu({ x: event.clientX, y: event.clientY, above: event.clientY })
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the same menu has a button of its own
    <div className="work-card" onContextMenu={openAtPointer}>
      <InspireVideoCover
        mediaUrl={video?.url.trim() ?? ''}
        coverUrl={video?.coverUrl?.trim() || work.coverUrl?.trim() || undefined}
        previewTitle={title}
        showPlayButton={false}
        centerActions={useEditors(work)}
      />
      <p className="home-work-card__title cut" title={title}>
        {title}
      </p>
      <div className="home-work-card__meta num">
        <div className="work-card__facts" title={`${films} ${age}`}>
          <span className="cut">{films}</span>
          <time dateTime={work.updateTime}>{age}</time>
        </div>
        <MoreButton ref={more} onOpen={openMenu} onLeave={menu.hoverEnd} />
      </div>
    </div>
  )
}

/**
 * A hook, as it reads two contexts; the card therefore calls it on each render without a
 * condition.
 */
function useEditors({ taskId, sourceType, exportCount = 0 }: RemixWork) {
  const { t } = useI18n()
  const { openRemixDraftProMix, openRemixDraftEasyMix, openRemixScriptPage } = useWorkbench()
  const proMix = {
    key: 'pro',
    label: t('easyMix.work.proMix'),
    // One finished film is enough to skip the check; with a count of 0 it takes place.
    onClick: () => void openRemixDraftProMix(taskId, { skipCheck: exportCount > 0 }),
  }
  const easyMix = {
    key: 'easy',
    label: t('easyMix.work.easyMix'),
    variant: 'secondary' as const,
    onClick: () => openRemixDraftEasyMix(taskId),
  }
  const script = {
    key: 'script',
    label: t('easyMix.work.script'),
    variant: 'secondary' as const,
    onClick: () => openRemixScriptPage(taskId),
  }
  // Works of the pro-only source type go without the easy editor; the order here is the order of
  // the buttons.
  return sourceType === PRO_ONLY_SOURCE_TYPE ? [proMix, script] : [proMix, easyMix, script]
}

interface MoreButtonProps {
  ref: Ref<HTMLButtonElement>
  onOpen: (place: Omit<WorkMenuPlace, 'opener'>) => void
  onLeave: () => void
}

function MoreButton({ ref, onOpen, onLeave }: MoreButtonProps) {
  const { t } = useI18n()
  const label = t('home.recent.moreActions')
  // Hovering passes the event alone, so `byKeyboard` stays false. A click made with Enter or Space
  // has a `detail` of 0 and sets it.
  const open = (event: MouseEvent<HTMLElement>, byKeyboard = false) => {
    const { left, top, bottom } = event.currentTarget.getBoundingClientRect()
    // For a button from 100 to 124 the menu starts at 128, or ends at 96 when there is no room
    // below.
    onOpen({ x: left, y: bottom + MENU_GAP, above: top - MENU_GAP, byKeyboard })
  }
  return (
    <button
      ref={ref}
      type="button"
      className="ib work-card__more"
      aria-label={label}
      aria-haspopup="menu"
      title={label}
      onMouseEnter={open}
      onMouseLeave={onLeave}
      onClick={(event) => open(event, event.detail === 0)}
    >
      <Ellipsis className="i" />
    </button>
  )
}
