import { Mic, Pause, Play, RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { UserVoice } from '../../common/records/voice'
import { useI18n } from '../i18n/locale'
import { formatDateTimeMinutes } from '../library/material/format'
import { Button } from '../ui/kit/button'
import { classNames } from '../ui/kit/class-names'
import { type Appearance, Modal } from '../ui/kit/modal'
import { EmptyState, ErrorState } from '../ui/kit/states'
import { SearchField } from '../ui/kit/text-fields'
import { useEscape } from '../ui/kit/use-escape'
import { useOpeningFocus } from '../ui/kit/use-opening-focus'
import { VoiceCloneCreateDialog } from './create-dialog'
import './picker-dialog.css'
import { type Audition, useAudition } from './use-audition'
import { type UserVoiceList, useUserVoices } from './use-user-voices'
import { isUserVoicePending, isUserVoiceReady, userVoiceStatusLabel } from './user-voices'

export interface UserVoicePickerDialogProps {
  open: boolean
  onClose: () => void
  onPick: (voice: UserVoice) => void
  title?: string
  appearance?: Appearance
}

/** Chooses one of the user's cloned voices. Begins afresh each time it opens. */
export const UserVoicePickerDialog = ({ open, ...dialog }: UserVoicePickerDialogProps) =>
  open ? <OpenUserVoicePicker {...dialog} /> : null

function OpenUserVoicePicker({
  onClose,
  onPick,
  title,
  appearance = 'light',
}: Omit<UserVoicePickerDialogProps, 'open'>) {
  const { t } = useI18n()
  const searchField = useOpeningFocus<HTMLInputElement>()
  const [search, setSearch] = useState('')
  const [selectedId, setSelectedId] = useState<number | null>(null)
  const [isCreating, setIsCreating] = useState(false)
  const [awaitedId, setAwaitedId] = useState<number | null>(null)
  const list = useUserVoices(search)
  const selected = list.voices.find(({ id }) => id === selectedId)
  useEscape(onClose, !isCreating)

  useEffect(() => {
    if (awaitedId === null || !isUserVoiceReady(list.voices.find(({ id }) => id === awaitedId))) return
    setSelectedId(awaitedId)
    setAwaitedId(null)
  }, [list.voices, awaitedId])

  const showCreated = (voice: UserVoice) => {
    setAwaitedId(voice.id)
    // A search might hide the new voice.
    setSearch('')
    void list.reload()
  }
  const confirm = () => {
    if (!selected || !isUserVoiceReady(selected)) return
    onPick(selected)
    onClose()
  }
  return (
    <>
      <Modal
        open
        appearance={appearance}
        width="680px"
        title={title ?? t('voiceClonePage.picker.title')}
        onClose={onClose}
        footer={
          <>
            <Button variant="soft" className="voice-picker__create" onClick={() => setIsCreating(true)}>
              <Mic className="i i-14" />
              {t('voiceClonePage.picker.uploadCreate')}
            </Button>
            <Button variant="secondary" onClick={onClose}>
              {t('common.cancel')}
            </Button>
            <Button disabled={!isUserVoiceReady(selected)} onClick={confirm}>
              {t('voiceClonePage.picker.confirm')}
            </Button>
          </>
        }
      >
        <div className="voice-picker">
          <div className="voice-picker__bar">
            <SearchField
              ref={searchField}
              placeholder={t('voiceClonePage.picker.search')}
              aria-label={t('voiceClonePage.picker.search')}
              value={search}
              onChange={(event) => setSearch(event.target.value)}
            />
            <Button variant="secondary" size="sm" onClick={() => void list.reload()}>
              <RefreshCw className="i i-14" />
              {t('common.refresh')}
            </Button>
          </div>
          <div className="voice-picker__list scroll">
            <VoiceList
              list={list}
              isSearch={search.trim() !== ''}
              selectedId={selectedId}
              onSelect={setSelectedId}
              onCreate={() => setIsCreating(true)}
            />
          </div>
        </div>
      </Modal>
      <VoiceCloneCreateDialog
        open={isCreating}
        appearance={appearance}
        onClose={() => setIsCreating(false)}
        onCreated={showCreated}
      />
    </>
  )
}

interface VoiceListProps {
  list: UserVoiceList
  isSearch: boolean
  selectedId: number | null
  onSelect: (id: number) => void
  onCreate: () => void
}

function VoiceList({ list, isSearch, selectedId, onSelect, onCreate }: VoiceListProps) {
  const { voices, loading, error, reload } = list
  const { t } = useI18n()
  const audition = useAudition()
  if (loading && voices.length === 0)
    return <p className="voice-picker__loading">{t('voiceClonePage.picker.loading')}</p>
  if (error) return <ErrorState message={error} onRetry={reload} />
  if (voices.length === 0 && isSearch) return <EmptyState title={t('batchPreview.voiceSearchEmpty')} />
  if (voices.length === 0) {
    return (
      <EmptyState title={t('voiceClonePage.picker.emptyTitle')} hint={t('voiceClonePage.picker.emptyDesc')}>
        <Button variant="soft" size="sm" className="empty__retry" onClick={onCreate}>
          {t('voiceClonePage.picker.uploadCreate')}
        </Button>
      </EmptyState>
    )
  }
  return (
    <ul>
      {voices.map((voice) => (
        <VoiceRow
          key={voice.id}
          voice={voice}
          selected={voice.id === selectedId}
          audition={audition}
          onSelect={() => onSelect(voice.id)}
        />
      ))}
    </ul>
  )
}

interface VoiceRowProps {
  voice: UserVoice
  selected: boolean
  audition: Audition
  onSelect: () => void
}

function VoiceRow({ voice, selected, audition, onSelect }: VoiceRowProps) {
  const { t, fromChinese } = useI18n()
  const status = fromChinese(userVoiceStatusLabel(voice))
  const isPlaying = audition.playingId === voice.id
  const url = voice.previewAudioUrl ?? ''
  const time = formatDateTimeMinutes(voice.updateTime)
  return (
    <li className="voice-picker__row">
      <label>
        <input
          type="radio"
          className="radio"
          name="user-voice-pick"
          checked={selected}
          disabled={!isUserVoiceReady(voice)}
          onChange={onSelect}
        />
        <span className="voice-picker__name">
          <strong className="cut" title={voice.name}>
            {voice.name}
          </strong>
          {status && <span className={classNames('tag', voice.status === 2 ? 'tag--bad' : 'tag--run')}>{status}</span>}
        </span>
        <small className="cut" title={voice.previewText}>
          {[voice.previewText || t('voiceClonePage.picker.noPreviewText'), time].filter(Boolean).join(' · ')}
        </small>
      </label>
      <Button
        variant="secondary"
        size="sm"
        disabled={!url || isUserVoicePending(voice)}
        onClick={() => audition.toggle(voice.id, url)}
      >
        {isPlaying ? <Pause className="i i-14 i-fill" /> : <Play className="i i-14 i-fill" />}
        {t(isPlaying ? 'voiceClonePage.picker.pause' : 'voiceClonePage.picker.play')}
      </Button>
    </li>
  )
}
