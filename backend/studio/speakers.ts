import type { Speaker } from './speech'

interface CatalogueVoice {
  id: number
  name: string
  /** Codes of `VOICE_SCENE_NAMES`, the main one first. */
  scenes: number[]
  languages: string[]
  preview: string
  speaker: Speaker
}

const mandarin = (timbre: string, pitch: number, wordsPerMinute: number): Speaker => ({
  language: 'cmn-latn-pinyin',
  timbre,
  pitch,
  wordsPerMinute,
})
const CHINESE = ['中文']

export const VOICES: CatalogueVoice[] = [
  {
    id: 101,
    name: '知夏',
    scenes: [6, 1],
    languages: CHINESE,
    preview: '今天给大家分享一个我最近特别喜欢的好物。',
    speaker: mandarin('f2', 52, 235),
  },
  {
    id: 102,
    name: '云舒',
    scenes: [7, 6],
    languages: CHINESE,
    preview: '宝宝们，三二一上链接，喜欢的赶紧拍！',
    speaker: mandarin('f4', 64, 260),
  },
  {
    id: 103,
    name: '子墨',
    scenes: [6, 5],
    languages: CHINESE,
    preview: '一个好故事，往往从一个普通的早晨开始。',
    speaker: mandarin('m3', 34, 220),
  },
  {
    id: 104,
    name: '浩然',
    scenes: [8, 5],
    languages: CHINESE,
    preview: '各位观众晚上好，欢迎收看今天的节目。',
    speaker: mandarin('m7', 42, 240),
  },
  {
    id: 105,
    name: '小满',
    scenes: [2],
    languages: CHINESE,
    preview: '妈妈你看，外面的花都开了！',
    speaker: mandarin('f5', 92, 240),
  },
  {
    id: 106,
    name: '豆豆',
    scenes: [2, 1],
    languages: CHINESE,
    preview: '我们一起去公园放风筝吧！',
    speaker: mandarin('m1', 96, 250),
  },
  {
    id: 107,
    name: '小琳',
    scenes: [3, 4],
    languages: CHINESE,
    preview: '您好，很高兴为您服务，请问有什么可以帮您？',
    speaker: mandarin('f1', 56, 230),
  },
  {
    id: 108,
    name: '小宇',
    scenes: [4, 3],
    languages: CHINESE,
    preview: '好的，已经为您设置了明天早上八点的闹钟。',
    speaker: mandarin('m2', 54, 235),
  },
  {
    id: 109,
    name: '老周',
    scenes: [5],
    languages: CHINESE,
    preview: '很久以前，山脚下住着一位老木匠。',
    speaker: mandarin('m5', 22, 200),
  },
  {
    id: 110,
    name: '阿强',
    scenes: [7],
    languages: CHINESE,
    preview: '兄弟们，这个价格今天真的给到位了！',
    speaker: mandarin('m4', 48, 270),
  },
  {
    id: 111,
    name: '阿珍',
    scenes: [9],
    languages: ['粤语'],
    preview: '你好，今日天气好好。',
    speaker: { language: 'yue', timbre: 'f3', pitch: 58, wordsPerMinute: 220 },
  },
  {
    id: 112,
    name: 'Emma',
    scenes: [10, 6],
    languages: ['英语'],
    preview: 'Meet the little bottle that everyone is talking about.',
    speaker: { language: 'en-us', timbre: 'f3', pitch: 55, wordsPerMinute: 165 },
  },
  {
    id: 113,
    name: 'Oliver',
    scenes: [10, 8],
    languages: ['英语'],
    preview: 'Good evening, and welcome to the show.',
    speaker: { language: 'en-gb', timbre: 'm3', pitch: 38, wordsPerMinute: 160 },
  },
]

export const voiceOf = (id: number) => VOICES.find((voice) => voice.id === id)
