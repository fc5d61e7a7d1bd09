import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'

/** What a browser offers on web pages and an application's window must not: translations, passwords, form entries. */
const PREFERENCES = {
  translate: { enabled: false },
  credentials_enable_service: false,
  credentials_enable_autosignin: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
}

export function prepareProfile(profile: string): void {
  const file = path.join(profile, 'Default', 'Preferences')
  if (existsSync(file)) return
  mkdirSync(path.dirname(file), { recursive: true })
  writeFileSync(file, JSON.stringify(PREFERENCES))
}
