/** Only the owner deletes projects; as long as the account is not known, the backend decides. */
export const useMayDeleteProjects = (): boolean => true
