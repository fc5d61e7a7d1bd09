/*
 * Shows a loading page until the account is ready, then the workspace or the login side. The
 * modals stand beside that choice, so they stay mounted when it changes.
 */
import { useEffect } from 'react'
import { useAuth } from '../../account/auth-provider'
import { EnterpriseNameModal } from '../../account/enterprise-name-modal'
import { PhoneBindModal } from '../../account/phone-bind-modal'
import { WechatBindModal } from '../../account/wechat-bind-modal'
import { AppUpdateDialog } from '../dialogs/app-update-dialog'
import { PageLoading } from '../kit/page-loading'
import { homeWorkbenchPage } from '../pages/page-sources'
import { watchFullWindowOverlays } from '../title-bar/window-overlays'
import { LoggedOut } from './logged-out'
import { Workspace } from './workspace'

export function AppShell() {
  const { ready, session } = useAuth()
  // A session with an empty token counts as logged out.
  const loggedIn = Boolean(session?.token)
  // Whatever the function returns is taken by React as the cleanup.
  useEffect(watchFullWindowOverlays, [])
  // While the account is still asked for. A failure shows where the page is to be drawn.
  useEffect(() => {
    // Starts loading early.
    if (loggedIn) homeWorkbenchPage.load().catch(() => {})
  }, [loggedIn])
  return (
    <>
      {!ready ? <PageLoading testId="auth-boot" /> : loggedIn ? <Workspace /> : <LoggedOut />}
      <WechatBindModal />
      <PhoneBindModal />
      <EnterpriseNameModal />
      <AppUpdateDialog />
    </>
  )
}
