import type { Script } from './films'
import { voiceOf } from './speakers'

const speaker = (id: number): Script['speaker'] => {
  const voice = voiceOf(id)
  if (!voice) throw new Error(`There is no voice ${id}`)
  return voice.speaker
}

/** Films that this service can shoot; the first is the source of the sample task. */
export const SCRIPTS: [Script, ...Script[]] = [
  {
    title: '换季护肤精华分享',
    speaker: speaker(101),
    lines: [
      { frame: 'host-a', move: 'closer', text: '换季脸干到起皮的姐妹，一定要看完', scene: '主播手持精华，正对镜头' },
      { frame: 'serum', move: 'right', text: '就是这瓶琥珀精华，一滴下去就化成水', scene: '精华瓶特写，镜头缓慢横移' },
      { frame: 'drops', move: 'up', text: '它把水分牢牢锁住，一整天都水润润的', scene: '水珠质感空镜' },
      { frame: 'jar', move: 'closer', text: '晚上再叠一层面霜，第二天上妆特别服帖', scene: '面霜罐特写，缓慢推近' },
      { frame: 'host-c', move: 'away', text: '喜欢的赶紧带走，下单还送旅行小样', scene: '主播展示产品，镜头拉远' },
    ],
  },
  {
    title: '夏日香水怎么选',
    speaker: speaker(103),
    lines: [
      { frame: 'host-b', move: 'closer', text: '夏天喷香水，最怕的就是又甜又腻', scene: '主播正对镜头，语气轻松' },
      { frame: 'citrus', move: 'left', text: '我更推荐柑橘调，一开盖就很清爽', scene: '柑橘切面特写' },
      { frame: 'perfume', move: 'closer', text: '这瓶留香六个小时，近距离刚刚好', scene: '香水瓶身特写，缓慢推近' },
      { frame: 'sea', move: 'up', text: '闻起来就像傍晚的海边，吹着风', scene: '傍晚海面空镜' },
    ],
  },
  {
    title: '通勤好物开箱',
    speaker: speaker(102),
    lines: [
      { frame: 'boxes', move: 'up', text: '今天开箱三件通勤好物，每一件都很实用', scene: '打开包裹，镜头上移' },
      { frame: 'headphone', move: 'right', text: '第一件，降噪耳机，地铁里也很安静', scene: '耳机特写' },
      { frame: 'coffee', move: 'closer', text: '第二件，随行咖啡，早起也能喝到现磨的', scene: '咖啡豆特写，缓慢推近' },
      { frame: 'phone', move: 'away', text: '第三件，磁吸支架，看剧开会都不用手扶', scene: '手机支架特写，镜头拉远' },
    ],
  },
]
