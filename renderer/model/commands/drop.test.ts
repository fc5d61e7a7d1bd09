import { describe, expect, test } from 'vitest'
import type { MaterialKind, MaterialPayload } from '../../../common/material'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { clipEnd, findClip, slotsOf } from '../document/lookup'
import { isOrdinaryVideoTrack, isStickerTrack } from '../document/track-rules'
import { deepFreeze } from '../testing/freeze'
import { clipOf, spansOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { addMusicTrack, dropMaterialPayload } from './drop'
import { importMaterialsToSlot } from './import-to-slot'

const SECOND = 120000
const item = (kind: MaterialKind, durationSec: number, fields: Partial<MaterialPayload> = {}): MaterialPayload => ({
  ...{
    kind,
    id: 'item',
    name: '素材',
    meta: 'MP4',
    cover: '',
    file: 'https://media.example/a',
    preview: '',
    durationSec,
  },
  ...fields,
})
const drop = (project: MixProject, trackId: string, payload: MaterialPayload, seconds: number): MixProject =>
  dropMaterialPayload(deepFreeze(project), trackId, payload, seconds * SECOND, 'new', 1)
const candidate = (id: string, slot: string, start: number, length: number, fields = {}): MixClip =>
  testClip(id, 'video', start, length, { storyboardClipId: slot, ...fields })
const video = (id: string, ...clips: MixClip[]): MixTrack => makeTrack(id, 'video', '视频', 42, clips)
const videoNames = (project: MixProject): string[] =>
  project.tracks.filter(isOrdinaryVideoTrack).map((track) => track.name)

describe('videos', () => {
  test.each([
    [12, 12],
    [0, 5],
    [Number.POSITIVE_INFINITY, 5],
  ])('the first one, lasting %d s, makes a slot of %d s and the tracks around it', (durationSec, seconds) => {
    const project = drop(testProject([]), 'storyboard-main', item('materials', durationSec), 99)
    expect(slotsOf(project)).toMatchObject([{ name: '分镜 1', timelineDuration: seconds * SECOND }])
    expect(clipOf(project, 'new')).toMatchObject({ storyboardClipId: slotsOf(project)[0]?.id, mediaMeta: 'MP4' })
    expect(videoNames(project)).toEqual(['拖入视频', '视频 1'])
    expect(project.tracks.filter((track) => track.voiceLane)).toHaveLength(2)
  })

  test('later ones go behind the last candidate, else into a gap, else nowhere', () => {
    const behind = testProject([5, 2], video('v', candidate('a', 's0', 0, 2)))
    expect(spansOf(drop(behind, 'v', item('materials', 9), 0), 'v')[1]).toEqual(['new', 2, 5])
    const hidden = candidate('b', 's0', 5, 0, { storyboardHidden: true })
    const between = testProject([5], video('v', candidate('a', 's0', 2, 3), hidden))
    expect(spansOf(drop(between, 'v', item('materials', 9), 0), 'v')[0]).toEqual(['new', 0, 2])
    const full = testProject([5], video('v', candidate('a', 's0', 0, 5)))
    expect(drop(full, 'v', item('materials', 9), 0)).toBe(full)
    expect(drop(full, 'v', item('materials', 9), 7)).toBe(full)
  })

  test('several share a slot on tracks of their own, those that are free first and none that is locked', () => {
    const tracks = [video('top'), video('used', candidate('a', 's0', 0, 1)), { ...video('locked'), locked: true }]
    for (const track of [tracks[0], tracks[2]]) track?.clips.push(candidate(`${track.id}-1`, 's1', 5, 1))
    const items = [item('materials', 9), item('music', 9), item('materials', 2), item('materials', 2)]
    const { project, ...counts } = importMaterialsToSlot(
      deepFreeze(testProject([5, 2], ...tracks)),
      'used',
      items,
      0,
      'new',
      1,
    )
    expect(counts).toEqual({ storyboardIndex: 1, importedCount: 3 })
    expect(findClip(project, 'new-0')?.track.id).toBe('top')
    expect(clipEnd(clipOf(project, 'new-0'))).toBe(5 * SECOND)
    expect(videoNames(project)).toEqual(['拖入视频', '视频 5', '视频 4', '视频 3', '视频 2', '视频 1'])
    expect(spansOf(project, 'locked')).toHaveLength(1)
    const refused = importMaterialsToSlot(project, 'used', items, 0, 'more', 1, 'gone')
    expect(refused).toEqual({ project, storyboardIndex: 0, importedCount: 0 })
  })
})

describe('music', () => {
  const busy = makeTrack('m1', 'bgm', '', 36, [testClip('a', 'audio', 0, 4)])
  test.each([
    ['on its track when there is room', 4, [], 'm1'],
    ['on the next free track', 3, [makeTrack('m2', 'bgm', '', 36, [testClip('b', 'audio', 0, 1)])], 'm2'],
    ['on a new track', 3, [], 'bgm-import-new'],
  ])('lands %s', (_, seconds, others, home) => {
    const project = drop(testProject([5], structuredClone(busy), ...others), 'm1', item('music', 2), seconds)
    expect(findClip(project, 'new')).toMatchObject({ track: { id: home }, clip: { volume: 50, secondaryLabel: 'MP4' } })
    expect(project.tracks.findLast((track) => track.kind === 'bgm')).toMatchObject({ acceptsDrop: true, clips: [] })
  })

  test('from the panel it gets a track above the others', () => {
    const project = addMusicTrack(testProject([5], structuredClone(busy)), item('music', 0), 'new', 1)
    expect(
      project.tracks
        .filter((track) => track.kind === 'bgm')
        .map((track) => track.id)
        .slice(0, 2),
    ).toEqual(['bgm-import-new', 'm1'])
    expect(spansOf(project, 'bgm-import-new')).toEqual([['new', 0, 15]])
    expect(addMusicTrack(project, item('music', 0, { file: '' }), 'other', 1)).toBe(project)
  })
})

test('a sticker pushes the later ones, but not one that lies across it', () => {
  const stickers = [testClip('a', 'sticker', 3, 2), testClip('b', 'sticker', 6, 2)]
  const project = testProject([5], makeTrack('s', 'sticker', '', 24, stickers))
  expect(spansOf(drop(project, 's', item('sticker', 0), 2), 's')).toEqual([
    ['new', 2, 5],
    ['a', 5, 7],
    ['b', 8, 10],
  ])
  expect(drop(project, 's', item('sticker', 0), 4)).toBe(project)
  const first = drop(testProject([5]), 'sticker-1', item('sticker', 0), 0)
  expect(first.tracks.filter(isStickerTrack).map((track) => track.clips.length)).toEqual([1, 0])
})

test('in the composite group an item takes the first free place and opens the group', () => {
  const project = testProject([9])
  project.tracks.find((track) => track.compositeRole === 'video')?.clips.push(testClip('a', 'video', 1, 2))
  const dropped = drop(project, 'composite-1-video', item('materials', 4), 2)
  expect(spansOf(dropped, 'composite-1-video')[1]).toEqual(['new', 3, 7])
  expect(clipOf(dropped, 'new').videoTransform?.scale).toBeCloseTo(66.67)
  expect(dropped.tracks.find((track) => track.compositeRole === 'header')?.compositeCollapsed).toBe(false)
  expect(clipOf(drop(project, 'composite-1-sticker', item('sticker', 9), 0), 'new')).toMatchObject({
    timelineDuration: 3 * SECOND,
    stickerStyle: { positionX: 72 },
  })
})

test.each<[string, MaterialKind]>([
  ['bgm-1', 'materials'],
  ['video-drop-target', 'music'],
  ['composite-1-text', 'sticker'],
  ['gone', 'music'],
  ['bgm-1', 'folder' as MaterialKind],
])('track %s takes no %s', (trackId, kind) => {
  const project = testProject([5])
  expect(drop(project, trackId, item(kind, 2), 0)).toBe(project)
})
