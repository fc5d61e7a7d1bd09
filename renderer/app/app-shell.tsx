import { useEffect } from 'react'
import { useAuth } from '../account/auth-provider'
import { EnterpriseNameModal } from '../account/dialogs/enterprise-name-modal'
import { PhoneBindModal } from '../account/dialogs/phone-bind-modal'
import { WechatBindModal } from '../account/dialogs/wechat-bind-modal'
import { watchFullWindowOverlays } from '../shell/title-bar/window-overlays'
import { PageLoading } from '../ui/kit/page-loading'
import { AppUpdateDialog } from './dialogs/app-update-dialog'
import { LoggedOut } from './logged-out'
import { homeWorkbenchPage } from './page-hosts/page-sources'
import { Workspace } from './workspace'

export function AppShell() {
  const { ready, session } = useAuth()
  const loggedIn = Boolean(session?.token)
  useEffect(watchFullWindowOverlays, [])
  // While the account is still asked for. A failure shows where the page is to be drawn.
  useEffect(() => {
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
