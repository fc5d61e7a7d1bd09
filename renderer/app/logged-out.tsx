import { useRef } from 'react'
import { LoginPage } from '../account/login/login-page'
import { DesignScaleProvider } from '../ui/design-scale'
import { useDesignScale } from './use-design-scale'

export function LoggedOut() {
  const frame = useRef<HTMLDivElement>(null)
  const scale = useDesignScale(frame, 'login', 0)
  return (
    <div ref={frame} className="app-surface">
      <DesignScaleProvider {...scale}>
        <LoginPage />
      </DesignScaleProvider>
    </div>
  )
}
