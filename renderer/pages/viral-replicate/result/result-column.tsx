/*
 * Picks the stage from the task's status and address, and puts the tools and facts of a finished
 * film around it. The values in `sound` feed the player, the comparison and the export request
 * alike, so a changed volume reaches all three. The player reports the film's measures through
 * `onMeta`; they come back as `meta` and set the length for the export and the music window. The
 * player is keyed by the task's id, so another task gets a fresh one.
 */
import { Columns2 } from 'lucide-react'
import { useState } from 'react'
import type { CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import type { ReplicateForm } from '../document/replicate-form'
import { AiFilmCompareModal } from '../players/ai-film-compare-modal'
import { AiFilmPlayer, type FilmMeta } from '../players/ai-film-player'
import { AudioSettingsRow } from '../players/audio-settings-row'
import { hasOwnTracks, mixRequestOf } from '../players/result-tracks'
import type { PagePlayers } from '../players/use-page-players'
import { isTaskRunning, taskCoverImage } from '../tasks/task-facts'
import { FissionButton } from './fission-button'
import './result-column.css'
import type { ResultSound } from '../players/use-result-sound'
import { ResultMeta } from './result-meta'
import { FailedStage, WaitingStage } from './waiting-stage'

/**
 * `as const` keeps the literal keys, which `t` is given both for the label and for the name in the
 * toast.
 */
const COMING_TOOLS = [
  'aiFilm.tool.edit',
  'aiFilm.tool.enhance',
  'aiFilm.tool.caption',
  'aiFilm.tool.watermark',
] as const

export interface ResultColumnProps {
  task: CloneTask
  form: ReplicateForm
  players: PagePlayers
  /**
   * Its tracks are empty unless the status is 2, the same status that opens the tools here.
   */
  sound: ResultSound
  /** Of the film on screen, once it has told them. */
  meta: FilmMeta | undefined
  /**
   * Until this has been called, the export request falls back on the task's own duration: with no
   * `meta` and a task of 8 seconds it asks for 8.
   */
  onMeta: (meta: FilmMeta) => void
  downloading: boolean
  onDownload: () => void
}

/** The chosen task: its finished film, or how far it is. */
export function ResultColumn({ task, form, players, sound, meta, ...props }: ResultColumnProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  // The whole state is taken, because the facts below the film are given the form as it is now.
  const state = useStore(form.store, (now) => now)
  const [comparing, setComparing] = useState(false)
  // The whole original comes first, then the first of its segments, then the preview in the form.
  // `||` also passes over empty addresses; if none is left, comparing answers with a toast.
  const sourceUrl = task.sourceOrigin?.file?.url || task.sourceSegments?.[0]?.file?.url || state.source?.previewUrl
  // 2 is finished and 3 has failed; anything else waits, and so does a finished task without a
  // `resultUrl`.
  const isDone = task.taskStatus === 2
  const poster = taskCoverImage(task)

  const compare = () => {
    if (!sourceUrl) return toast(t('aiFilm.err.needSourceCompare'))
    // The player stays mounted behind the comparison, so it has to be stopped first or both would
    // be heard.
    players.stop()
    setComparing(true)
  }
  // Shared by the row of tools and the comparison, so both show the same values and change them
  // through `sound.change`. The music window is 0 until the film's length is known.
  const settings = {
    showVoice: Boolean(task.voiceAudioUrl),
    bgmUrl: task.bgmFile?.url,
    bgmDuration: sound.bgmDuration,
    bgmWindowSec: meta?.duration ?? 0,
    playback: sound.playback,
    onPlaybackChange: sound.change,
    downloading: props.downloading,
    onDownload: props.onDownload,
  }
  return (
    <section className={classNames('result-column', isTaskRunning(task) && 'is-loading')}>
      {isDone && (
        <div className="result-column__tools">
          <Button variant="soft" size="sm" onClick={compare}>
            <Columns2 className="i i-14" />
            {t('aiFilm.tool.compare')}
          </Button>
          <FissionButton film={mixRequestOf(task, sound.playback, meta?.duration)} onStart={players.stop} />
          <hr />
          {COMING_TOOLS.map((tool) => (
            <Button
              key={tool}
              variant="ghost"
              size="sm"
              onClick={() => toast(t('aiFilm.toast.toolSoon', { name: t(tool) }))}
            >
              {t(tool)}
            </Button>
          ))}
          <AudioSettingsRow {...settings} />
        </div>
      )}
      {isDone && task.resultUrl ? (
        <AiFilmPlayer
          key={task.id}
          className="replicate-stage"
          testId="ai-film-result"
          activityPageKey="home"
          src={task.resultUrl}
          poster={poster}
          tracks={sound.tracks}
          replacesOwnSound={hasOwnTracks(task)}
          retryOnError
          onExpand={compare}
          onMeta={props.onMeta}
          {...players.of('result')}
        />
      ) : task.taskStatus === 3 ? (
        <FailedStage />
      ) : (
        <WaitingStage task={task} />
      )}
      {isDone && <ResultMeta task={task} form={state} size={meta?.width && meta.height ? meta : undefined} />}
      {comparing && isDone && task.resultUrl && sourceUrl && (
        <AiFilmCompareModal
          settings={settings}
          sourceUrl={sourceUrl}
          resultUrl={task.resultUrl}
          resultPoster={poster}
          tracks={sound.tracks}
          replacesOwnSound={hasOwnTracks(task)}
          onClose={() => setComparing(false)}
        />
      )}
    </section>
  )
}
