import { useEffect, useState } from 'react'
import { isRecord } from '../../../../../common/values'

/** Fields that outlive the panel: it may close while somebody fills them in. */
export function useStoredForm<Form extends object>(key: string, read: (stored: Record<string, unknown>) => Form) {
  const [form, setForm] = useState(() => read(readStored(key)))
  useEffect(() => {
    try {
      sessionStorage.setItem(key, JSON.stringify(form))
    } catch {
      // It lives as long as the panel.
    }
  }, [key, form])
  return [form, setForm] as const
}

function readStored(key: string): Record<string, unknown> {
  try {
    const stored: unknown = JSON.parse(sessionStorage.getItem(key) ?? '')
    return isRecord(stored) ? stored : {}
  } catch {
    return {}
  }
}
