// A filled timeline to look at the editor with, without a task behind it.
import type { MixClip, MixProject, StoryboardSlot } from '../../../common/records/mix-project'
import { makeClip } from '../document/make-clip'
import { DEFAULT_FRAME_RATE, secondsToTicks } from '../document/time'
import { TRACK_HEIGHTS } from '../document/track-height'
import { makeSlot } from '../slots/placement'
import { ensureCompositeGroup } from '../tracks/composite-group'
import {
  makeEditTrack,
  makeMusicDropTarget,
  makeStoryboardTrack,
  makeTrack,
  makeVideoDropTarget,
  NEW_VIDEO_DROP_HINT,
} from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { EMPTY_PROJECT_SECONDS } from './remix-project'

const SLOTS: readonly (readonly [name: string, seconds: number])[] = [
  ['开场', 2.2],
  ['痛点', 4.8],
  ['产品亮相', 5.5],
  ['细节特写', 4.7],
  ['使用演示', 4.3],
  ['用户反馈', 4.6],
  ['行动引导', 2.6],
]
const VIDEOS: readonly (readonly [name: string, seconds: number])[] = [
  ['清晨街景', 42],
  ['厨房备餐', 38],
  ['手部特写', 45],
  ['产品旋转台', 40],
  ['客厅试用', 52],
  ['户外野餐', 47],
  ['开箱过程', 36],
  ['朋友聚会', 44],
]
const VOICES: readonly string[][] = [
  '早上好|每天都要赶时间|试试这一款|做工很扎实|一按就能用|家里人都喜欢|现在就带走|明天见'.split('|'),
  '先看结果|以前总是手忙脚乱|它只有巴掌大|边角都打磨过|三步就完成|回头客特别多|点下方了解|谢谢观看'.split('|'),
  '你也这样吗|收拾起来很麻烦|换成它就轻松了|材质摸着舒服|单手也能操作|用了一个月没坏|喜欢就收藏|下期再聊'.split('|'),
  '今天聊点实用的|旧办法又慢又累|新设计省一半力气|接口藏在背面|孩子也学得会|同事都来问链接|数量不多了|记得关注'.split(
    '|',
  ),
  '别急着划走|这个问题困扰很久|答案就在这里|每个细节都算过|装好只要一分钟|评价说明一切|今天下单有礼|再见'.split('|'),
  '周末有空吗|出门总怕东西多|它能折成一本书|拉链顺滑耐用|放进包里就走|朋友抢着借|趁活动入手|路上见'.split('|'),
]
const MUSIC_TRACKS = 4

function candidates(videoId: string, name: string, seconds: number, slots: readonly StoryboardSlot[]): MixClip[] {
  const total = secondsToTicks(seconds)
  return slots.map((slot, index) =>
    makeClip('video', slot.timelineStart, slot.timelineDuration, {
      id: `${videoId}-clip-${index}`,
      assetId: `asset-${videoId}`,
      name,
      speed: 1,
      storyboardClipId: slot.id,
      storyboardOrder: 0,
      sourceStart: slot.timelineStart % total,
      sourceTotalDuration: total,
      placementMaxDuration: total,
    }),
  )
}

function voiceClips(
  laneId: string,
  kind: 'text' | 'voice',
  lines: readonly string[],
  slots: readonly StoryboardSlot[],
) {
  return slots.map((slot, index) => {
    const source = Math.round(slot.timelineDuration * 1.3)
    return makeClip(kind, slot.timelineStart, slot.timelineDuration, {
      id: `${laneId}-${index}`,
      assetId: `asset-${laneId}-${index}`,
      name: lines[index % lines.length] ?? '',
      storyboardClipId: slot.id,
      ...(kind === 'voice' && { speed: 1.3, sourceDuration: source, sourceTotalDuration: source }),
    })
  })
}

export function createDemoProject(): MixProject {
  let start = 0
  const slots = SLOTS.map(([name, seconds], index) => {
    const slot = makeSlot(`edit-${index}`, name, start, secondsToTicks(seconds))
    start += slot.timelineDuration
    return slot
  })
  const videos = VIDEOS.map(([name, seconds], index) => {
    const id = `demo-video-${index + 1}`
    const label = `视频 ${VIDEOS.length - index}`
    return makeTrack(id, 'video', label, TRACK_HEIGHTS.video, candidates(id, name, seconds, slots))
  })
  const voices = VOICES.flatMap((lines, index) => {
    const group = `demo-voice-${index + 1}`
    return (['subtitle', 'audio'] as const).map((lane) => {
      const id = `${group}-${lane}`
      const name = `口播 ${index + 1} · ${lane === 'subtitle' ? '字幕' : '音频'}`
      const clips = voiceClips(id, lane === 'subtitle' ? 'text' : 'voice', lines, slots)
      return makeVoiceLane(lane, id, group, name, undefined, clips)
    })
  })
  const music = Array.from({ length: MUSIC_TRACKS }, (_, index) => {
    const id = `bgm-${index + 1}`
    const clip = makeClip('audio', 0, secondsToTicks(EMPTY_PROJECT_SECONDS), {
      id: `${id}-clip`,
      assetId: `asset-${id}-clip`,
      name: `背景音乐 ${index + 1}`,
    })
    return makeTrack(id, 'bgm', `音频 ${index + 1}`, TRACK_HEIGHTS.music, [clip])
  })
  return ensureCompositeGroup({
    id: 'mix-project-v02',
    duration: secondsToTicks(EMPTY_PROJECT_SECONDS),
    frameRate: { ...DEFAULT_FRAME_RATE },
    tracks: [
      makeVideoDropTarget(NEW_VIDEO_DROP_HINT),
      ...videos,
      makeEditTrack(),
      makeStoryboardTrack(slots),
      ...voices,
      ...music,
      makeMusicDropTarget(`bgm-${MUSIC_TRACKS + 1}`),
    ],
  })
}
