/*
 * Serves one fixed list of word pairs in three shapes: words alone, words with suggestions, and
 * numbered items, whose ids follow the position, so a pair inserted higher up shifts those below
 * it.
 */
import { type Family, members } from './base/routes'

/** Words that platforms mark in spoken texts, with what to say instead. */
const PAIRS = [
  ['最便宜', '很划算'],
  ['全网第一', '口碑很好'],
  ['国家级', '专业级'],
  ['永久', '长久'],
  ['根治', '改善'],
  ['百分百有效', '很多人反馈不错'],
  ['秒杀', '限时优惠'],
  ['顶级', '高品质'],
  ['绝对', '真的'],
  ['加微信', '看主页'],
] as const

export const riskWords: Family = {
  'GET /api/risk-words/words': members(() => PAIRS.map(([word]) => word)),
  'GET /api/risk-words/pairs': members(() => PAIRS.map(([word, suggestion]) => ({ word, suggestion }))),
  'GET /api/risk-words/items': members(() =>
    PAIRS.map(([word, suggestion], index) => ({ id: index + 1, word, suggestion, platform: '抖音' })),
  ),
}
