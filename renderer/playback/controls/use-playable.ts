import { useSyncExternalStore } from 'react'
import type { Playable } from './playable'

/** Draws the component again only when the chosen value changes. */
export const usePlayable = <Source extends Playable, Value extends string | number | boolean>(
  playable: Source,
  choose: (playable: Source) => Value,
): Value => useSyncExternalStore(playable.subscribe, () => choose(playable))
