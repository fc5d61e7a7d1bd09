import { Link, Upload, X } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button, IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { Segmented } from '../../../ui/kit/tabs'
import { useWorkbench } from '../../../workbench/workbench-provider'
import './create-from-link-bar.css'
import { type CreateMode, useVideoSource } from './use-video-source'

export interface CreateFromLinkBarProps {
  /** For a toolbar: smaller, and every video becomes a task for many films. */
  compact?: boolean
  className?: string
  /** A link or file was accepted; its task comes later. */
  onSuccess?: () => void
}

const CREATE_MODES = [
  { value: 'fission', label: 'home.create.mode.fission', tip: 'home.feature.viral-clone.desc' },
  { value: 'clone', label: 'home.create.mode.clone', tip: 'home.feature.ai-film.desc' },
] as const

export function CreateFromLinkBar({ compact = false, className, onSuccess }: CreateFromLinkBarProps) {
  const { t } = useI18n()
  const { busy } = useWorkbench()
  const [mode, setMode] = useState<CreateMode>('fission')
  const { submitLink, chooseFile } = useVideoSource(mode, onSuccess)
  return (
    <div className={classNames('create-bar', compact && 'create-bar--compact', className)}>
      {compact ? (
        <Link className="i create-bar__link" />
      ) : (
        <Segmented
          label={t('home.create.modeAria')}
          tabs={CREATE_MODES.map(({ value, label, tip }) => ({ value, label: t(label), title: t(tip) }))}
          value={mode}
          onChange={setMode}
        />
      )}
      <LinkField onSubmit={submitLink} />
      <Button disabled={busy} onClick={submitLink}>
        {t(busy ? 'home.create.parsing' : 'home.create.parse')}
      </Button>
      <small>OR</small>
      <Button variant="secondary" disabled={busy} onClick={() => void chooseFile()}>
        <Upload className="i" />
        {t('home.create.upload')}
      </Button>
    </div>
  )
}

/** Every create bar shows the same link. */
function LinkField({ onSubmit }: { onSubmit: () => void }) {
  const { t } = useI18n()
  const { linkUrl, setLinkUrl } = useWorkbench()
  const hint = t('home.create.linkPlaceholder')
  return (
    <>
      <input
        type="text"
        value={linkUrl}
        placeholder={hint}
        aria-label={hint}
        onChange={(event) => setLinkUrl(event.target.value)}
        onKeyDown={({ key, nativeEvent }) => key === 'Enter' && !nativeEvent.isComposing && onSubmit()}
      />
      {linkUrl && (
        <IconButton label={t('home.create.clearLink')} onClick={() => setLinkUrl('')}>
          <X className="i" />
        </IconButton>
      )}
    </>
  )
}
