// For tests and measures: an application without a window that is logged in at a local backend.
import { MemoryDesktop } from '../../platform/memory'
import { postJson } from '../core/backend-client'
import { installDesktop } from '../core/desktop'
import { loginBySms } from '../core/login'

interface TestBackend {
  url: string
  smsCode(phone: string): string | undefined
}

export async function openSession(backend: TestBackend, phone = '13800000001'): Promise<MemoryDesktop> {
  process.env.QUORIX_SERVER_URL = backend.url
  const desktop = new MemoryDesktop()
  installDesktop(desktop)
  await postJson('/api/auth/sms/send', { scene: 'login', phone }, { auth: false })
  await loginBySms(phone, backend.smsCode(phone) ?? '')
  return desktop
}
