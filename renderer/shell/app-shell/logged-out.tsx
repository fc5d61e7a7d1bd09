/*
 * Draws the login page in a frame whose element goes to `useDesignScale`, and hands the resulting
 * scale down to the page through a provider.
 */
import { useRef } from 'react'
import { DesignScaleProvider } from '../design-scale'
import { FetchedPage } from '../pages/fetched-page'
import { loginPage } from '../pages/page-sources'
import { useDesignScale } from './use-design-scale'

export function LoggedOut() {
  const frame = useRef<HTMLDivElement>(null)
  const scale = useDesignScale(frame, 'login', 0)
  return (
    <div ref={frame} className="app-surface">
      <DesignScaleProvider {...scale}>
        <FetchedPage source={loginPage} props={{}} />
      </DesignScaleProvider>
    </div>
  )
}
