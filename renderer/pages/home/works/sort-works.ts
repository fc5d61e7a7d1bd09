import type { RemixWork } from '../../../../common/records/remix'

const changedAt = ({ updateTime }: RemixWork) => Date.parse(updateTime ?? '') || 0

/** Newest first; works without a time stand last. */
export const sortWorksByUpdateTime = (works: readonly RemixWork[]): RemixWork[] =>
  works.toSorted((a, b) => changedAt(b) - changedAt(a))
