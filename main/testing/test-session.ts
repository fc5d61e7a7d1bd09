// For tests and measures: an application without a window that is logged in at a local backend.
import type { MemoryDesktop } from '../../platform/memory'
import { postJson } from '../core/backend-client'
import type { Send } from '../core/channels'
import { loginBySms } from '../core/login'
import { installTestDesktop } from './test-desktop'

interface TestBackend {
  url: string
  smsCode(phone: string): string | undefined
}

export async function openSession(backend: TestBackend, phone = '13800000001'): Promise<MemoryDesktop> {
  process.env.QUORIX_SERVER_URL = backend.url
  // A packaged application does not print its calls.
  const desktop = installTestDesktop({ packaged: true })
  await postJson('/api/auth/sms/send', { scene: 'login', phone }, { auth: false })
  await loginBySms(phone, backend.smsCode(phone) ?? '')
  return desktop
}

/** Pushes to the main window, which such an application lacks, land in `desktop.sent`. */
export const sendThrough =
  (desktop: MemoryDesktop): Send =>
  (event, payload?: unknown) =>
    desktop.page.send(event.channel, payload)
