import { useEffect, useState } from 'react'
import type { MaterialPayload } from '../../../../common/material'
import { useI18n } from '../../../i18n/locale'
import { useIsActivePage } from '../../../shell/active-page'
import { useToast } from '../../../ui/toast/toast'
import { MusicPreviewBar } from '../../music/music-preview-bar'
import { useMusicPreview } from '../../music/use-music-preview'
import { type PanelBox, PanelFrame, PanelNav, PanelNavRow } from '../panel-frame'
import './audio-panel.css'
import { MusicLibrary } from './music-library'
import { MyAudio } from './my-audio'
import { useMusicLibrary } from './use-music-library'

export interface AudioPanelProps extends PanelBox {
  /** The audio tab is the one that shows. */
  active?: boolean
  activityPageKey?: string
  /** Ids of the sounds that the project's music tracks use. */
  addedMaterialIds: ReadonlySet<string>
  onAddToTimeline?: (payload: MaterialPayload) => void
  /** The task's material project, 0 for none; undefined while the task is still loading. */
  initialCatalogId?: number
}

/** The audio tab of the editor: the user's own sounds, and the music library. */
export function AudioPanel({ active = true, onAddToTimeline, ...props }: AudioPanelProps) {
  const { t, fromChinese } = useI18n()
  const { toast } = useToast()
  const pageActive = useIsActivePage(props.activityPageKey ?? '') || !props.activityPageKey
  const [view, setView] = useState<'mine' | 'music-lib'>('mine')
  const [expanded, setExpanded] = useState(true)
  const [searchKeyword, onSearchChange] = useState('')
  const search = { searchKeyword, onSearchChange }
  const inLibrary = view === 'music-lib'
  const library = useMusicLibrary({ panelActive: active, shown: active && inLibrary, search: searchKeyword })
  const preview = useMusicPreview()
  const { stopMusicPreview } = preview
  useEffect(() => {
    if (active) setExpanded(true)
    else stopMusicPreview()
  }, [active, stopMusicPreview])

  const add = (payload: MaterialPayload | undefined) => {
    if (payload?.file && onAddToTimeline) onAddToTimeline(payload)
    else toast(t('mixAudio.noAudioUrl'))
  }
  const shared = { search, preview, onAdd: add, addedMaterialIds: props.addedMaterialIds }
  const nav = (
    <PanelNav label={t('mixAudio.navTitle')} testId="mix-audio-category-nav">
      <PanelNavRow active={!inLibrary} testId="mix-audio-nav-mine" onClick={() => setView('mine')}>
        {t('mixAudio.navMine')}
      </PanelNavRow>
      <PanelNavRow
        active={inLibrary}
        expanded={inLibrary && expanded}
        testId="mix-audio-nav-music-lib"
        onClick={() => {
          setExpanded(!inLibrary || !expanded)
          setView('music-lib')
        }}
      >
        {t('mixAudio.navLibrary')}
      </PanelNavRow>
      {inLibrary && expanded && (
        <div className="library-panel__nav-list" data-testid="mix-audio-tag-list">
          {library.tags.map((tag) => (
            <PanelNavRow
              key={tag}
              nested
              active={tag === library.tag}
              testId={`mix-audio-tag-${tag}`}
              onClick={() => library.setTag(tag)}
            >
              {fromChinese(tag)}
            </PanelNavRow>
          ))}
        </div>
      )}
    </PanelNav>
  )
  return (
    <PanelFrame box={props} nav={nav} data-testid="mix-audio-panel">
      <MyAudio
        {...shared}
        shown={!inLibrary}
        panelActive={active}
        pageActive={pageActive}
        initialCatalogId={props.initialCatalogId}
      />
      {inLibrary && <MusicLibrary {...shared} library={library} />}
      <MusicPreviewBar preview={preview} />
    </PanelFrame>
  )
}
