import { expect, test } from 'vitest'
import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { deepFreeze } from '../testing/freeze'
import { clipOf, testClip, testProject } from '../testing/small-project'
import { ensureCompositeGroup, syncCompositeOverlays } from './composite-group'
import { makeTrack } from './make-track'

const ids = (project: MixProject) => project.tracks.map((track) => track.id)
const withClips = (project: MixProject, role: MixTrack['compositeRole'], ...clips: MixTrack['clips']): MixProject => ({
  ...project,
  tracks: project.tracks.map((track) => (track.compositeRole === role ? { ...track, clips } : track)),
})

test('a group dragged below the music moves back, everything else stays in its order', () => {
  const project = testProject([1])
  const order = ids(project)
  const group = project.tracks.filter((track) => track.compositeRole)
  const others = project.tracks.filter((track) => !track.compositeRole)
  const restored = ensureCompositeGroup(deepFreeze({ ...project, tracks: [...others, ...group] }))
  expect(ids(restored)).toEqual(order)
  expect(ensureCompositeGroup(restored)).toBe(restored)
})

test('lanes without a header keep their clips, and so does an old composite track', () => {
  const old = makeTrack('old', 'composite', '复合', 49, [testClip('kept', 'composite', 0, 1)])
  const empty = makeTrack('empty', 'composite', '复合', 49)
  const project = withClips(testProject([1], old, empty), 'text', testClip('title', 'text', 0, 1))
  const headless = project.tracks.filter((track) => track.compositeRole !== 'header')
  const repaired = ensureCompositeGroup(deepFreeze({ ...project, tracks: headless }))
  expect(ids(repaired)).toEqual(ids(project).filter((id) => id !== 'empty'))
  expect(clipOf(repaired, 'title').id + clipOf(repaired, 'kept').id).toBe('titlekept')
  expect(repaired.tracks.find((track) => track.compositeRole === 'header')?.compositeCollapsed).toBe(false)
})

test('texts that follow the video take its span', () => {
  const synced = testClip('synced', 'text', 0, 1, { compositeSynced: true })
  const own = testClip('own', 'text', 20, 1)
  const texts = withClips(testProject([1]), 'text', synced, own)
  expect(syncCompositeOverlays(texts)).toBe(texts)
  const project = deepFreeze(withClips(texts, 'video', testClip('pip', 'video', 2, 40)))
  const followed = syncCompositeOverlays(project)
  expect(clipOf(followed, 'synced')).toMatchObject({ timelineStart: 240000, timelineDuration: 4800000 })
  expect(clipOf(followed, 'own')).toBe(own)
  expect(followed.duration).toBe(5040000)
  expect(syncCompositeOverlays(followed)).toBe(followed)
})
