import { useState } from 'react'
import type { UserVoice } from '../../../common/records/voice'
import { useI18n } from '../../i18n/locale'
import { SearchField } from '../../ui/kit/text-fields'
import { VoiceCloneCreateDialog } from '../../voice/create-dialog'
import { useUserVoices } from '../../voice/use-user-voices'
import { WorkbenchPageLayout } from '../../workbench/page-layout/workbench-page-layout'
import { DeleteVoiceDialog } from './delete-voice-dialog'
import { VoiceBanner } from './voice-banner'
import './voice-clone-page.css'
import { VoiceGrid } from './voice-grid'
import { VoicePreviewDialog } from './voice-preview-dialog'

/** The user's cloned voices: made, listened to and deleted here. */
export function VoiceClonePage() {
  const { t } = useI18n()
  const [keyword, setKeyword] = useState('')
  const [isCreating, setIsCreating] = useState(false)
  const [selected, setSelected] = useState<UserVoice | null>(null)
  const [deleting, setDeleting] = useState<UserVoice | null>(null)
  const list = useUserVoices(keyword)
  const reload = () => void list.reload()

  const takeChange = (voice: UserVoice) => {
    // It may come when the dialog is closed or shows another voice.
    setSelected((current) => (current?.id === voice.id ? voice : current))
    reload()
  }
  return (
    <WorkbenchPageLayout data-testid="voice-clone-layout">
      <div className="voices-page">
        <VoiceBanner onClone={() => setIsCreating(true)} />
        <div className="voices-page__head">
          <h2>{t('voiceClonePage.myVoices')}</h2>
          <SearchField
            placeholder={t('voiceClonePage.searchPlaceholder')}
            aria-label={t('voiceClonePage.searchPlaceholder')}
            value={keyword}
            onChange={(event) => setKeyword(event.target.value)}
          />
        </div>
        <VoiceGrid
          list={list}
          isSearch={keyword.trim() !== ''}
          onOpen={setSelected}
          onDelete={setDeleting}
          onClone={() => setIsCreating(true)}
        />
      </div>
      <VoiceCloneCreateDialog open={isCreating} onClose={() => setIsCreating(false)} onCreated={reload} />
      <VoicePreviewDialog
        open={selected !== null}
        voice={selected}
        onClose={() => setSelected(null)}
        onChanged={takeChange}
      />
      {deleting && <DeleteVoiceDialog voice={deleting} onClose={() => setDeleting(null)} onDeleted={reload} />}
    </WorkbenchPageLayout>
  )
}
