import path from 'node:path'
import type { Heard } from '../remix/recognition'
import { projectFolder } from '../studio/programs'

interface Inspiration {
  title: string
  lines: Heard[]
}

/** The lines by the millisecond at which each ends; there are no pauses. */
function script(title: string, texts: Record<number, string>): Inspiration {
  const ends = Object.keys(texts).map(Number)
  const lines = ends.map((endMs, index) => ({ text: texts[endMs] ?? '', startMs: ends[index - 1] ?? 0, endMs }))
  return { title, lines }
}

/** What the sample films of the home page say, by the last part of their share links. */
export const INSPIRATIONS: Readonly<Record<string, Inspiration>> = {
  'inspire-1-product': script('换季修护精华', {
    2000: '换季又干又红，两滴就稳住',
    4000: '一滴，三秒化开',
    6000: '第七天，同事都来问',
    8500: '换季修护精华',
  }),
  'inspire-2-unboxing': script('年货礼盒开箱', {
    1920: '年货礼盒到了，一起拆',
    4320: '三、二、一，开！',
    6240: '面霜：厚而不腻',
    8160: '一盒装好整个冬天',
  }),
  'inspire-3-before-after': script('28 天前后对比', {
    2750: '坚持 28 天，差在哪一步',
    4950: '睡前多涂一层面霜',
    7700: '第 28 天，素颜出门',
  }),
  'inspire-4-tutorial': script('护肤顺序教程', {
    2000: '护肤顺序，别再涂反了',
    4000: '精华：两滴就够',
    6000: '面霜：一个指节',
    8000: '掌心按压 30 秒',
  }),
  'inspire-5-street': script('街头问答：护肤要几步', {
    1840: '街头问十个人，护肤要几步？',
    3680: '少一步都睡不着',
    5520: '洗脸，然后睡觉',
    7360: '你是哪一种？',
  }),
  'inspire-6-food': script('三步做柑橘气泡水', {
    2000: '三步做一杯，柑橘气泡水',
    3500: '冰块放满',
    5500: '倒到八分',
    8000: '夹一片，开喝',
  }),
  'inspire-7-travel': script('周末去看海', {
    2600: '周末去看海，两天一夜，不赶路',
    4550: '只带一个小箱子',
    6500: '山路，慢慢开',
    8450: '明天见',
  }),
  'inspire-8-review': script('三支口红，谁最显白', {
    2250: '三支口红，谁最显白？',
    3600: '气场最足',
    4950: '日常不出错',
    6300: '通勤刚刚好',
    8100: '你选几号？',
  }),
  'inspire-9-morning': script('早起十分钟', {
    2400: '早起十分钟，先照顾自己',
    4200: '一杯热的，不看手机',
    6000: '护肤，三分钟',
    7800: '好，出门',
  }),
}

/** The name of the film behind a share link. */
export function inspirationNamed(link: string): string | undefined {
  const name = link.slice(link.lastIndexOf('/') + 1)
  return Object.hasOwn(INSPIRATIONS, name) ? name : undefined
}

/** The pages have the films already; `ending` chooses film or cover. */
export const inspirationFile = (name: string, ending: 'mp4' | 'webp') =>
  path.join(projectFolder, 'renderer/shell/samples', `${name}.${ending}`)
