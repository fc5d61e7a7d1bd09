interface SampleFolder {
  name: string
  /** Names by the files in clips/: a few seconds of a still picture each, filmed with a moving camera. */
  clips: Record<string, string>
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
        clips: {
          serum: '琥珀精华',
          lipstick: '丝绒口红',
          headphone: '降噪耳机',
          jar: '保湿面霜',
          perfume: '香水瓶身',
          phone: '手机支架',
          boxes: '礼盒开箱',
        },
      },
      {
        name: '口播',
        clips: { 'host-b': '主播开场', 'host-a': '主播试用', 'host-c': '主播推荐' },
      },
      {
        name: '空镜',
        clips: {
          sea: '海边日落',
          field: '清晨花田',
          peaks: '远山晨雾',
          drops: '水珠质感',
          silk: '丝绸流光',
          citrus: '柑橘切面',
          coffee: '清晨咖啡',
          vase: '窗边花瓶',
        },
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
        clips: { perfume: '香水瓶身', citrus: '柑橘前调' },
      },
    ],
    pictures: { 香水: 'perfume', 花瓶: 'vase' },
    stickers: ['爆款'],
    songs: ['夏日汽水'],
  },
]
