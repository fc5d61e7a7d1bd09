import { expect, test } from 'vitest'
import { registerAudioStopper, stopAllAuditions } from './auditions'

test('one player that fails to stop does not keep the others sounding', () => {
  const stopped: string[] = []
  const removals = [
    registerAudioStopper(() => {
      throw new Error('gone')
    }),
    registerAudioStopper(() => stopped.push('a')),
    registerAudioStopper(() => stopped.push('b')),
  ]
  removals[1]?.()
  stopAllAuditions()
  expect(stopped).toEqual(['b'])
  for (const remove of removals) remove()
})
