// Whether a subtitle's look is that of all subtitles. Outlives the page, not the application.
let appliesStyleToAll = true

export const getApplyStyleToAll = (): boolean => appliesStyleToAll
export function setApplyStyleToAll(applies: boolean): void {
  appliesStyleToAll = applies
}
