import { useContext, useEffect, useState } from 'react'
import { AuthContext } from '../../../account/auth-provider'
import { registerBeforeQuitHook } from '../../../shell/before-quit'
import { openReplicateForm, type ReplicateForm } from './replicate-form'

/** The form of whoever is logged in; it outlives the page. */
export function useReplicateForm(): ReplicateForm {
  const userId = useContext(AuthContext)?.session?.userId
  const [form, setForm] = useState(() => openReplicateForm(userId ?? 0))
  // A logout takes the page away a moment later, and nobody else's form may show until then.
  if (userId && form.userId !== userId) setForm(openReplicateForm(userId))
  useEffect(() => {
    const unregister = registerBeforeQuitHook(form.keep)
    return () => {
      unregister()
      form.keep()
    }
  }, [form])
  return form
}
