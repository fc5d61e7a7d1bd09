import { useContext } from 'react'
import { AuthContext } from '../../account/auth-provider'

const SUB_ACCOUNT = 2

/** Only the owner deletes projects; as long as the account is not known, the backend decides. */
export const useMayDeleteProjects = (): boolean => useContext(AuthContext)?.account?.currentUserType !== SUB_ACCOUNT
