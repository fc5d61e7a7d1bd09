import { useEffect, useState } from 'react'

const WIDTH = 320
const GAP = 12
const LEAST_HEIGHT = 420

export interface DialogPlace {
  left: number
  bottom: number
  width: number
  maxHeight: number
}

/** Other pages keep their inspectors while they are hidden. */
const onScreen = (testId: string): DOMRect | undefined =>
  [...document.querySelectorAll(`[data-testid="${testId}"]`)]
    .find((element) => !element.closest('[hidden]'))
    ?.getBoundingClientRect()

/** Left of the inspector, with its foot beside the button that opened it, and always inside the window. */
export function placeKeywordStyleDialog(): DialogPlace {
  const { innerWidth, innerHeight } = window
  const inspector = onScreen('mix-inspector-host')
  const button = onScreen('mix-subtitle-keyword-style')
  const left = (inspector?.left ?? innerWidth) - GAP - WIDTH
  const foot = Math.max(button?.bottom ?? innerHeight - GAP, Math.min(LEAST_HEIGHT, innerHeight - GAP))
  return {
    left: Math.max(GAP, Math.min(left, innerWidth - WIDTH - GAP)),
    bottom: Math.max(GAP, innerHeight - foot),
    width: WIDTH,
    maxHeight: Math.min(foot, innerHeight - GAP) - GAP,
  }
}

export function useKeywordDialogPlace(): DialogPlace {
  const [place, setPlace] = useState(placeKeywordStyleDialog)
  useEffect(() => {
    const follow = () => setPlace(placeKeywordStyleDialog())
    window.addEventListener('resize', follow)
    return () => window.removeEventListener('resize', follow)
  }, [])
  return place
}
