import { expect, test } from 'vitest'
import { lookupMessage } from '../i18n/translate'
import {
  clampToFrameRange,
  formatTimecode,
  formatTimecodeHundredths,
  snapTicksToFrame,
  ticksPerFrame,
  ticksToFrames,
} from '../model/document/time'
import { timelineContentWidth } from '../model/document/timeline-layout'
import { applyTrackHeightMode } from '../model/document/track-height'
import { testClip, testProject } from '../model/testing/small-project'
import { makeTrack } from '../model/tracks/make-track'
import { cumulativeStarts, sequenceDuration, transitionDurations } from '../model/variants/sequence'
import { rulerLabel, rulerSteps } from './area/ruler'
import { localizedTrackHelper, localizedTrackName } from './labels'
import { waveformDrawing } from './rows/waveform'

const FPS_30 = { numerator: 30, denominator: 1 }
const NTSC = { numerator: 30000, denominator: 1001 }

test('ticks and frames', () => {
  expect([5999, 6000].map((ticks) => snapTicksToFrame(ticks, FPS_30))).toEqual([4000, 8000])
  expect(ticksPerFrame({ numerator: 24000, denominator: 1001 })).toBeCloseTo(5005, 6)
  expect(ticksPerFrame({ numerator: 0, denominator: 1 })).toBe(4000)
  expect([0, 2000, 90000].map((ticks) => clampToFrameRange(ticks, 1000, 3000, FPS_30))).toEqual([4000, 4000, 4000])
  for (const frame of [1, 7, 1000, 54321]) {
    const ticks = Math.round(frame * ticksPerFrame(NTSC))
    expect([ticksToFrames(ticks, NTSC, 'floor'), ticksToFrames(ticks, NTSC, 'ceil')]).toEqual([frame, frame])
  }
})

test('timecodes', () => {
  expect(formatTimecode(0)).toBe('00:00:00')
  expect(formatTimecode(180000, true, FPS_30)).toBe('00:00:01:15')
  expect(formatTimecode(3725.9 * 120000)).toBe('01:02:05')
  expect(formatTimecodeHundredths(5.3 * 120000)).toBe('00:05.30')
  expect(formatTimecodeHundredths(59.999 * 120000)).toBe('01:00.00')
})

test('the ruler counts seconds, parts of a second or frames, as the zoom allows', () => {
  expect(rulerSteps(72, FPS_30)).toMatchObject({ majorFrames: 60, frameLabels: false, subSecondLabels: false })
  expect(rulerSteps(1, FPS_30)).toMatchObject({ majorFrames: 3600, minorFrames: 600 })
  expect(rulerSteps(600, FPS_30)).toEqual({
    majorFrames: 5,
    minorFrames: 1,
    frameLabels: true,
    subSecondLabels: false,
  })
  expect(rulerLabel(35, 140000, FPS_30, true, false)).toBe('5f')
  expect(rulerLabel(60, 240000, FPS_30, true, false)).toBe('00:02')
  expect(rulerLabel(9, 36000, FPS_30, false, true)).toBe('00:00.30')
})

test('content width and row heights', () => {
  const project = testProject([10])
  project.duration = 1200000
  expect(timelineContentWidth(project, 72)).toBe(4752)
  project.tracks = [42, 24].map((height, index) => makeTrack(`t${index}`, 'video', '', height))
  expect(applyTrackHeightMode(project, 'small')).toBe(true)
  expect(project.tracks.map((track) => track.height)).toEqual([33, 19])
  expect(applyTrackHeightMode(project, 'small')).toBe(false)
})

test('a waveform of a long source stays small', () => {
  const clip = testClip('a', 'audio', 0, 600)
  expect(waveformDrawing(clip, 360000, 600).path.split('M').length - 1).toBeLessThanOrEqual(4000)
  const trimmed = waveformDrawing({ ...clip, sourceStart: 1200000 }, 60, 6)
  expect(trimmed.offset).toBe(60)
  expect(waveformDrawing(clip, 120, 6).path).toContain(trimmed.path)
})

test('built-in names are translated, given ones are not', () => {
  const t = (key: string, values?: object) => `${key} ${JSON.stringify(values)}`
  expect(localizedTrackName({ name: '口播 2 · 音频' }, t)).toBe('trackHeader.nameVoiceAudioIndexed {"index":"2"}')
  expect(localizedTrackName({ name: '背景音乐3' }, t)).toBe('trackHeader.nameAudioIndexed {"index":"3"}')
  expect(localizedTrackName({ name: '口播配音 2' }, t)).toBe('口播配音 2')
  expect(localizedTrackHelper({ helperText: '' }, t)).toBeUndefined()
  expect(lookupMessage('zh-CN', 'trackHeader.nameVoiceAudioIndexed')).toContain('{index}')
})

test('segments in a row', () => {
  expect(transitionDurations([2, 0.6], [undefined, { type: 'fade', durationSeconds: 0.5 }])).toEqual([0, 0.3])
  expect(transitionDurations([2, 3], [{ type: 'fade' }, { type: 'zoom' }])).toEqual([0, 0])
  expect(cumulativeStarts([1, -2, 3])).toEqual([0, 1, 1])
  expect(sequenceDuration([1, -2, 3])).toBe(4)
})
