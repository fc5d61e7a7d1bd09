import { useI18n } from '../../../i18n/locale'
import { InspireVideoCover } from '../../../playback/video-cover/video-cover'
import { INSPIRATION_SAMPLES } from '../../../shell/site-settings'
import { useWorkbench } from '../../../workbench/workbench-provider'
import { routeIcon } from '../routes'
import './inspiration-strip.css'

/** Sample films, each of which can be the start of a task. */
export function InspirationStrip() {
  const { t } = useI18n()
  const { busy, runRemakeFromLink } = useWorkbench()
  const Icon = routeIcon('viral-clone')
  return (
    <section>
      <header className="home-strip__head" data-home-part="inspire-head">
        <h2>{t('home.inspire.title')}</h2>
      </header>
      {/* biome-ignore lint/a11y/useSemanticElements: its items are cards */}
      <div className="inspiration-strip" role="list" data-home-part="inspire-strip">
        {INSPIRATION_SAMPLES.map(({ shareUrl, ossUrl, coverUrl }) => (
          <InspireVideoCover
            key={shareUrl}
            mediaUrl={ossUrl}
            coverUrl={coverUrl}
            previewTitle={t('home.inspire.preview')}
            sideLabel={t('home.inspire.side')}
            sideIcon={<Icon className="i i-14" />}
            sideBusy={busy}
            sideAlwaysVisible
            onSideClick={() => void runRemakeFromLink(shareUrl)}
          />
        ))}
      </div>
    </section>
  )
}
