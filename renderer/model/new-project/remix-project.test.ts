import { expect, test } from 'vitest'
import type { RemixTask } from '../../../common/records/remix'
import { slotsOf } from '../document/lookup'
import { originalVideoClipIds, originalVoiceGroupIds, usedAssetIds } from '../document/queries'
import { openTaskProject } from '../reader/read-project'
import { storedTimeline } from '../reader/stored-timeline'
import { deepFreeze } from '../testing/freeze'
import { findViolations } from '../testing/invariants'
import { createDemoProject } from './demo-project'
import { createEmptyProject, projectFromRemixTask } from './remix-project'

const TASK: RemixTask = deepFreeze({
  taskId: 7,
  taskStatus: 1,
  sourceType: 1,
  videoFile: { id: 1, name: '旅行.mp4', url: 'https://m.example/v.mp4', spriteUrl: 'https://m.example/x/a.webp' },
  audioFile: { id: 2, name: 'a.mp3', url: 'https://m.example/a.mp3' },
  rewriteShots: [
    { shotId: 'b', sort: 2, startMs: 3000, endMs: 3000, scriptText: '第二句' },
    { shotId: 'a', sort: 1, startMs: 1000, endMs: 3000, scriptText: '你好,世界' },
    { shotId: 'c', sort: 3, startMs: 3000, endMs: 5000, scriptText: '手写', noSourceVideo: true },
    { sort: 4, startMs: 5000, endMs: 6000 },
  ],
})

test('a task becomes slots, cut video and voice with subtitles', () => {
  const project = projectFromRemixTask(TASK)
  const lane = (name: string) => project.tracks.find((track) => track.name === name)?.clips ?? []
  expect(project.tracks.map((track) => track.name)).toEqual([
    '拖入视频',
    '原视频',
    '剪辑轨道',
    '预设分镜轨道',
    '口播 1 · 字幕',
    '口播 1 · 音频',
    '复合轨道',
    '复合视频',
    '复合文本',
    '复合贴纸',
    '拖入音频',
  ])
  expect(slotsOf(project).map((slot) => [slot.id, slot.name, slot.secondaryLabel])).toEqual([
    ['a', '分镜 1', '2.00s'],
    ['b', '分镜 2', '1.00s'],
    ['c', '分镜 3', '2.00s'],
    ['shot-3', '分镜 4', '1.00s'],
  ])
  expect(project.duration).toBe(720000)

  const videos = lane('原视频')
  expect(videos.map((clip) => [clip.id, clip.storyboardClipId, clip.sourceStart])).toEqual([
    ['task-7-video-0', 'a', 120000],
    ['task-7-video-1', 'b', 360000],
    ['task-7-video-3', 'shot-3', 600000],
  ])
  expect(videos.every((clip) => clip.audioMuted && clip.sourceTotalDuration === 720000)).toBe(true)
  expect(videos[0]?.spriteSheetUrls).toEqual(['https://m.example/x/a.webp'])

  expect(lane('口播 1 · 字幕').map((clip) => [clip.name, clip.timelineDuration])).toEqual([
    ['你好', 120000],
    ['世界', 120000],
    ['第二句', 120000],
    ['手写', 240000],
  ])
  const added = lane('口播 1 · 音频')[2]
  expect(added, 'a shot added by hand has no part in the recorded voice').toMatchObject({
    secondaryLabel: '待生成口播',
    sourceStart: 0,
  })
  expect([added?.mediaUrl, added?.originalVoiceover]).toEqual([undefined, undefined])
  expect([...originalVoiceGroupIds(project)]).toEqual(['task-7-voice'])
  expect(originalVideoClipIds(project).size).toBe(3)
  expect(usedAssetIds(project)).toEqual({ video: ['task-7-video'], audio: [], sticker: [] })
})

test('tasks with little in them', () => {
  const bare = projectFromRemixTask({ taskId: 8, taskStatus: 1, sourceType: 3 })
  expect([bare.duration, slotsOf(bare).length, bare.tracks.length]).toEqual([0, 0, 8])
  const timeless = projectFromRemixTask({ ...TASK, rewriteShots: [{ shotId: 'x' }, { shotId: 'x' }] })
  expect(slotsOf(timeless).map((slot) => [slot.id, slot.timelineDuration])).toEqual([
    ['x', 120000],
    ['x-2', 120000],
  ])
})

test('every way to a project ends in order', () => {
  const saved = storedTimeline(projectFromRemixTask(TASK))
  const opened = openTaskProject(TASK)
  expect(openTaskProject({ ...TASK, editJson: deepFreeze({ ...saved }) })).toEqual(opened)
  expect(openTaskProject({ ...TASK, editJson: deepFreeze({ ...saved.project }) })).toEqual(opened)
  expect(openTaskProject({ ...TASK, editJson: { project: { tracks: 'none' } } })).toEqual(opened)
  for (const project of [opened, createEmptyProject(), createDemoProject()]) expect(findViolations(project)).toEqual([])
})
