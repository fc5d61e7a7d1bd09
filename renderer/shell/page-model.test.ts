import { expect, test } from 'vitest'
import { baseNameForRename, fileExtension, joinFileName, stripExtension, stripVideoExtension } from '../ui/file-names'
import { normalizePageKey, pageKindOf, taskIdOfMixEditTab } from './page-model'
import { remixTaskTitle } from './remix-task-title'

test('keys of pages and tabs', () => {
  expect(['voiceover-script', 'settings', 'constructor', 'mix-preview'].map(normalizePageKey)).toEqual([
    'easy-mix',
    'home',
    'home',
    'mix-preview',
  ])
  expect(['mix-edit:42', 'mix-preview:tmp-1', 'ai-editor'].map(pageKindOf)).toEqual([
    'mix-edit',
    'mix-preview',
    'ai-editor',
  ])
  const ids = ['mix-edit:12.7', 'mix-edit:0', 'mix-edit:-3', 'mix-edit:abc', 'mix-edit:', 'pro-mix:5']
  expect(ids.map(taskIdOfMixEditTab)).toEqual([12, 0, 0, 0, 0, 0])
})

test.each([
  // name, its extension, without it, without "mp4"
  ['Clip.MP4', 'MP4', 'Clip', 'Clip'],
  [' a.b.c ', 'c', 'a.b', 'a.b'],
  ['.profile', '', '.profile', '.profile'],
  ['draft.', '', 'draft.', 'draft.'],
  ['', '', '', ''],
])('"%s"', (name, extension, base, baseOfMp4) => {
  expect([fileExtension(name), stripExtension(name), stripExtension(name, '.mp4')]).toEqual([
    extension,
    base,
    baseOfMp4,
  ])
})

test('joining, renaming and video names', () => {
  expect([joinFileName(' 口播 ', '.mp4'), joinFileName('口播', ''), joinFileName(' ', 'mp4')]).toEqual([
    '口播.mp4',
    '口播',
    '',
  ])
  expect([baseNameForRename(' v1.2 ', 'mp4'), baseNameForRename('a.mov', ''), baseNameForRename('', 'mp4')]).toEqual([
    'v1.2',
    'a',
    '.mp4',
  ])
  expect([stripVideoExtension('demo.MOV'), stripVideoExtension('demo.mp3')]).toEqual(['demo', 'demo.mp3'])
})

test('a task is named by people, never by machines', () => {
  const uuid = '0b9c2f1e-5a57-4a5e-9d0c-3f1f8b1f2a3d'
  const machine = `watermark_${uuid.replaceAll('-', '')}.mp4`
  expect(remixTaskTitle({ title: machine, videoFile: { name: '换季修护.mp4' } })).toBe('换季修护')
  expect(remixTaskTitle({ taskTitle: uuid, sourceVideoFile: { name: `${uuid}.mov` } })).toBe('未命名创意')
  expect(remixTaskTitle({ title: '', taskTitle: '礼盒', sourceVideoFile: { name: '开箱.mp4' } })).toBe('开箱')
  expect(remixTaskTitle({ taskTitle: '礼盒' })).toBe('礼盒')
})
