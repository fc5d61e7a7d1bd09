import type { Heard } from '../remix/recognition'

interface SpokenFilm {
  title: string
  /** The picture that shows it. */
  cover: string
  lines: Heard[]
}

/** Each line with the millisecond at which it ends; there are no pauses. */
const told = (...lines: [endMs: number, text: string, scene: string][]): Heard[] =>
  lines.map(([endMs, text, scene], index) => ({ text, scene, startMs: lines[index - 1]?.[0] ?? 0, endMs }))

/** What is said in the films of films/, which are numbered from 1; the first is the source of the sample task. */
export const SPOKEN_FILMS: [SpokenFilm, ...SpokenFilm[]] = [
  {
    title: '换季护肤精华分享',
    cover: 'host-a',
    lines: told(
      [3433, '换季脸干到起皮的姐妹，一定要看完', '主播手持精华，正对镜头'],
      [7366, '就是这瓶琥珀精华，一滴下去就化成水', '精华瓶特写，镜头缓慢横移'],
      [10833, '它把水分牢牢锁住，一整天都水润润的', '水珠质感空镜'],
      [14766, '晚上再叠一层面霜，第二天上妆特别服帖', '面霜罐特写，缓慢推近'],
      [18466, '喜欢的赶紧带走，下单还送旅行小样', '主播展示产品，镜头拉远'],
    ),
  },
  {
    title: '夏日香水怎么选',
    cover: 'host-b',
    lines: told(
      [3467, '夏天喷香水，最怕的就是又甜又腻', '主播正对镜头，语气轻松'],
      [7167, '我更推荐柑橘调，一开盖就很清爽', '柑橘切面特写'],
      [10734, '这瓶留香六个小时，近距离刚刚好', '香水瓶身特写，缓慢推近'],
      [14134, '闻起来就像傍晚的海边，吹着风', '傍晚海面空镜'],
    ),
  },
  {
    title: '通勤好物开箱',
    cover: 'boxes',
    lines: told(
      [3633, '今天开箱三件通勤好物，每一件都很实用', '打开包裹，镜头上移'],
      [6500, '第一件，降噪耳机，地铁里也很安静', '耳机特写'],
      [9633, '第二件，随行咖啡，早起也能喝到现磨的', '咖啡豆特写，缓慢推近'],
      [12900, '第三件，磁吸支架，看剧开会都不用手扶', '手机支架特写，镜头拉远'],
    ),
  },
]
