import { expect, test } from 'vitest'
import { clampVoiceSpeed, getVoiceSpeed, resetVoiceSpeed, setVoiceSpeed, voiceSpeedFromMap } from './voice-speed'

test('speeds stay within what voices can do', () => {
  expect([1.234, 0.3, 7, Number.NaN, '2'].map(clampVoiceSpeed)).toEqual([1.23, 0.5, 2, 1, 1])
  expect([setVoiceSpeed(1.5), getVoiceSpeed(), resetVoiceSpeed(), getVoiceSpeed()]).toEqual([1.5, 1.5, 1, 1])
  expect([voiceSpeedFromMap({ 7: 1.3 }, 7), voiceSpeedFromMap({ 7: 1.3 }, 8), voiceSpeedFromMap(undefined, 7)]).toEqual(
    [...[1.3, 1, 1]],
  )
})
