import type { Move } from '../studio/films'

export interface SampleClip {
  name: string
  frame: string
  move: Move
  seconds: number
  /** What is spoken over it. */
  line?: string
}
interface SampleFolder {
  name: string
  clips: SampleClip[]
}
export interface SampleProject {
  name: string
  folders: SampleFolder[]
  /** Film frames as pictures, by their names. */
  pictures: Record<string, string>
  /** Of the catalogues, by title. */
  stickers: string[]
  songs: string[]
}

export const SAMPLE_PROJECTS: SampleProject[] = [
  {
    name: '共享项目',
    folders: [
      {
        name: '产品特写',
        clips: [
          { name: '琥珀精华', frame: 'serum', move: 'closer', seconds: 4 },
          { name: '丝绒口红', frame: 'lipstick', move: 'left', seconds: 4 },
          { name: '降噪耳机', frame: 'headphone', move: 'right', seconds: 4 },
        ],
      },
      {
        name: '口播',
        clips: [
          { name: '主播开场', frame: 'host-b', move: 'closer', seconds: 5, line: '今天这条视频，帮你省下不少试错的钱' },
        ],
      },
      {
        name: '空镜',
        clips: [
          { name: '海边日落', frame: 'sea', move: 'up', seconds: 5 },
          { name: '清晨花田', frame: 'field', move: 'right', seconds: 4 },
        ],
      },
    ],
    pictures: { 琥珀精华: 'serum', 丝绒口红: 'lipstick', 保湿面霜: 'jar' },
    stickers: ['新品', '限时', '弯箭头', '爱心'],
    songs: ['晨光小路', '城市霓虹'],
  },
  {
    name: '夏日香水',
    folders: [
      {
        name: '香水',
        clips: [
          { name: '香水瓶身', frame: 'perfume', move: 'right', seconds: 4 },
          { name: '柑橘前调', frame: 'citrus', move: 'closer', seconds: 4 },
        ],
      },
    ],
    pictures: { 香水: 'perfume', 花瓶: 'vase' },
    stickers: ['爆款'],
    songs: ['夏日汽水'],
  },
]
