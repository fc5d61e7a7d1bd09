// Whether an edited text is read again at once. Outlives the page, not the application.
let followTextUpdate = false

export const getFollowTextUpdate = (): boolean => followTextUpdate
export function setFollowTextUpdate(follows: boolean): void {
  followTextUpdate = follows
}
