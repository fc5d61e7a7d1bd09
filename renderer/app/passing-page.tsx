import { memo } from 'react'
import { FetchedPage } from '../shell/fetched-page'
import { PageBoundary } from '../shell/page-boundary'
import { type DesignScale, DesignScaleProvider } from '../ui/design-scale'
import type { Navigation } from './navigation'
import { aiEditorPage, easyMixPreviewPage } from './page-hosts/page-sources'

interface PassingPageProps {
  page: 'ai-editor' | 'easy-mix-preview'
  navigation: Navigation
  designScale: DesignScale
}

/**
 * A page that lives only while it shows. Drawn for its own changes alone: what it asks of the title bar draws the shell,
 * and that must not draw the page once more.
 */
export const PassingPage = memo(function PassingPage({ page, navigation, designScale }: PassingPageProps) {
  const goHome = () => navigation.goHome()
  return (
    <DesignScaleProvider {...designScale}>
      <PageBoundary>
        {page === 'ai-editor' ? (
          <FetchedPage
            source={aiEditorPage}
            props={{ onGoHome: goHome, onNavigate: (key: string) => navigation.navigateTo(key) }}
          />
        ) : (
          <FetchedPage source={easyMixPreviewPage} props={{ onNavigateHome: goHome }} />
        )}
      </PageBoundary>
    </DesignScaleProvider>
  )
})
