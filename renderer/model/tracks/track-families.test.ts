import { afterEach, beforeEach, expect, test } from 'vitest'
import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { setIdClock } from '../document/ids'
import { isFreeTextTrack, isStickerTrack } from '../document/track-rules'
import { deepFreeze } from '../testing/freeze'
import { clipOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from './make-track'
import { ensureStickerTracks, normalizeStickerTracks, pickStickerTrack } from './sticker-tracks'
import { swapClipAtDrop } from './swap-clips'
import { ensureTextTracks, newFreeTextTrack, nextTextGroupId, regroupTextTracks, textGroupsOf } from './text-groups'
import { applyTextStyle } from './text-style'
import { normalizeTrackLayout, promoteBgmDropTarget, promoteVideoDropTarget } from './track-layout'
import { makeVoiceLane } from './voice-groups'

beforeEach(() => setIdClock(() => 5000))
afterEach(() => setIdClock())

const SECOND = 120000
const names = (project: MixProject, kind: MixTrack['kind']) =>
  project.tracks.filter((track) => track.kind === kind && !track.compositeRole).map((track) => track.name)
const replaceFamily = (project: MixProject, belongs: (track: MixTrack) => boolean, ...tracks: MixTrack[]) => {
  const index = project.tracks.findIndex(belongs)
  const others = project.tracks.filter((track) => !belongs(track))
  others.splice(index, 0, ...tracks)
  return { ...project, tracks: others }
}
const textTrack = (id: string, group?: string, used = false): MixTrack => ({
  ...makeTrack(id, 'text', '文本', 24, used ? [testClip(`in-${id}`, 'text', 0, 1)] : []),
  ...(group && { textGroupId: group }),
})
const stickerTrack = (id: string, start?: number): MixTrack =>
  makeTrack(id, 'sticker', '贴纸', 24, start === undefined ? [] : [testClip(`in-${id}`, 'sticker', start, 1)])

test('ids of new text tracks and groups fill the gaps', () => {
  const project = testProject([])
  expect(newFreeTextTrack(project, new Set(['text-free', 'text-free-2'])).id).toBe('text-free-3')
  expect(newFreeTextTrack(project, new Set(['text-free-2'])).id).toBe('text-free')
  expect(nextTextGroupId(new Set(['text-group-1', 'text-group-3']))).toBe('text-group-2')
})

test('every text group has a track to write on, and there is one empty group as long as there is room for it', () => {
  const groups = (count: number) =>
    deepFreeze(
      replaceFamily(
        testProject([1]),
        isFreeTextTrack,
        ...Array.from({ length: count }, (_, index) => textTrack(`t${index}`, `g${index}`, true)),
      ),
    )
  const shape = (project: MixProject) => textGroupsOf(regroupTextTracks(project)).map((group) => group.tracks.length)
  expect(shape(groups(2))).toEqual([1, 2, 2])
  expect(shape(groups(11))).toHaveLength(12)
  expect(shape(groups(12))).toHaveLength(12)

  const full = Array.from({ length: 7 }, (_, index) => textTrack(`t${index}`, 'g', true))
  const project = replaceFamily(testProject([1]), isFreeTextTrack, textTrack('spare', 'e'), ...full)
  expect(shape(project)).toEqual([1, 7])
  expect(regroupTextTracks(project)).toBe(project)
  if (full[3]) full[3].clips = []
  expect(shape(project)).toEqual([1, 7])
})

test('text tracks of earlier versions get ids and a group', () => {
  const project = replaceFamily(
    testProject([1]),
    isFreeTextTrack,
    textTrack('text-free', '', true),
    textTrack('text-free'),
  )
  ensureTextTracks(project)
  expect(textGroupsOf(project).flatMap((group) => group.tracks.map((track) => [group.id, track.id]))).toEqual([
    ['text-group-2', 'text-free-3'],
    ['text-group-1', 'text-free'],
    ['text-group-1', 'text-free-2'],
  ])
  const without = replaceFamily(testProject([1]), isFreeTextTrack)
  ensureTextTracks(without)
  expect(textGroupsOf(without).map((group) => group.id)).toEqual(['text-group-1'])
})

test('sticker tracks: those in use and one to drop on', () => {
  const used = replaceFamily(
    testProject([1]),
    isStickerTrack,
    stickerTrack('a'),
    stickerTrack('b', 0),
    stickerTrack('c'),
  )
  ensureStickerTracks(used)
  expect(used.tracks.filter(isStickerTrack).map((track) => track.id)).toEqual(['b', 'sticker-1'])
  const empty = replaceFamily(testProject([1]), isStickerTrack, stickerTrack('a'), stickerTrack('b'))
  normalizeStickerTracks(empty)
  expect(empty.tracks.filter(isStickerTrack).map((track) => track.id)).toEqual(['a'])
})

test('a sticker goes where there is room, on top of others only when all tracks are in use', () => {
  const tracks = Array.from({ length: 6 }, (_, index) => stickerTrack(`s${index}`, 0))
  const project = replaceFamily(testProject([1]), isStickerTrack, ...tracks)
  expect(pickStickerTrack(project, 2 * SECOND, 1, 's3')?.id).toBe('s3')
  expect(pickStickerTrack(project, 0, SECOND, 's3')?.id).toBe('sticker-1')
  project.tracks.find((track) => track.id === 'sticker-1')?.clips.push(testClip('last', 'sticker', 0, 1))
  expect(pickStickerTrack(project, 0, SECOND, 's3')?.id).toBe('s3')
  for (const track of project.tracks) track.locked = true
  expect(pickStickerTrack(project, 0, SECOND, 's3')).toBeUndefined()
})

test('video and music tracks are numbered around their drop targets', () => {
  const video = (id: string, fields: Partial<MixTrack> = {}) => ({
    ...makeTrack(id, 'video', id, 42, [testClip(`in-${id}`, 'video', 0, 1, { sourceTotalDuration: 7 })]),
    ...fields,
  })
  const project = testProject(
    [1],
    video('原视频', { preserveName: true }),
    video('x'),
    makeTrack('gone', 'video', '', 42),
    video('y'),
  )
  project.tracks.push({
    ...makeTrack('m', 'bgm', '背景音乐', 36, [testClip('song', 'audio', 0, 1)]),
    acceptsDrop: true,
  })
  normalizeTrackLayout(project)
  expect(names(project, 'video')).toEqual(['拖入视频', '视频 2', '视频 1', '原视频'])
  expect(names(project, 'bgm')).toEqual(['音频 1', '拖入音频'])
  expect(clipOf(project, 'in-x').sourceTotalDuration, 'no shorter than what any clip plays').toBe(SECOND)
  expect(clipOf(project, 'song')).toBeDefined()
})

test('a filled drop target leaves a new one behind', () => {
  const project = testProject([1])
  const target = project.tracks[0] as MixTrack
  promoteVideoDropTarget(project, target)
  promoteVideoDropTarget(project, project.tracks[0] as MixTrack)
  expect(project.tracks.slice(0, 3).map((track) => [track.id, track.name, track.acceptsDrop])).toEqual([
    ['video-drop-target', '拖入视频', true],
    ['video-5001', '视频 2', false],
    ['video-5000', '视频 1', false],
  ])
  promoteBgmDropTarget(project, project.tracks.at(-1) as MixTrack)
  promoteBgmDropTarget(project, project.tracks.at(-2) as MixTrack)
  expect(project.tracks.slice(-2).map((track) => [track.id, track.acceptsDrop])).toEqual([
    ['bgm-1', false],
    ['bgm-2', true],
  ])
})

test('music clips change places, those between them close up', () => {
  const clips = ['a', 'b', 'c', 'd'].map((id, index) => testClip(id, 'audio', index * 3, index + 1))
  const track = makeTrack('m', 'bgm', '', 36, clips)
  const project = testProject([1], track)
  expect(swapClipAtDrop(project, track, 'a', 0)).toBeUndefined()
  expect(swapClipAtDrop(project, track, 'a', 2 * SECOND)).toBeUndefined()
  expect(swapClipAtDrop(project, track, 'c', 0.5 * SECOND)).toBe(project)
  expect(track.clips.map((clip) => [clip.id, clip.timelineStart / SECOND])).toEqual([
    ['c', 0],
    ['b', 3],
    ['a', 5],
    ['d', 9],
  ])
})

test('a style reaches all spoken texts or one free text with its copies', () => {
  const subtitle = (id: string) => testClip(id, 'text', 0, 1, { storyboardClipId: 's0' })
  const project = testProject(
    [1],
    makeVoiceLane('subtitle', 'l1', 'g1', '', 24, [subtitle('one')]),
    makeVoiceLane('subtitle', 'l2', 'g2', '', 24, [subtitle('two')]),
    { ...textTrack('t'), clips: [testClip('free', 'text', 0, 1), testClip('other', 'text', 2, 1)] },
  )
  const copy = { ...testClip('copy', 'text', 0, 1), editSourceClipId: 'free', editSourceTrackId: 't' }
  project.tracks.find((track) => track.kind === 'edit')?.clips.push(copy)
  const styled = (id: string, wholeGroup?: boolean) => {
    const result = applyTextStyle(deepFreeze(project), id, { color: '#123456' }, wholeGroup)
    const clips = result.tracks.flatMap((track) => track.clips)
    return clips.filter((clip) => clip.textStyle?.color === '#123456').map((clip) => clip.id)
  }
  expect(styled('one')).toEqual(['one', 'two'])
  expect(styled('one', false)).toEqual(['one'])
  expect(styled('free')).toEqual(['copy', 'free'])
  expect(styled('copy')).toEqual(['copy', 'free'])
  expect(applyTextStyle(project, 's0', { color: '#123456' })).toBe(project)
})
