import { access, mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

/** What a browser offers on web pages and an application's window must not: translations, passwords, form entries. */
const PREFERENCES = {
  translate: { enabled: false },
  credentials_enable_service: false,
  credentials_enable_autosignin: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
}

export async function prepareProfile(profile: string): Promise<void> {
  const file = path.join(profile, 'Default', 'Preferences')
  const exists = await access(file).then(
    () => true,
    () => false,
  )
  if (exists) return
  await mkdir(path.dirname(file), { recursive: true })
  await writeFile(file, JSON.stringify(PREFERENCES))
}
