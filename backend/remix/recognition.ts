/*
 * Builds the recognition of a film from stock sentences and its length alone, and turns it into
 * shots. listen spreads the sentences over the duration, toRecognition adds timed words, and
 * toShots makes the shots of a task from the result. Sentences from elsewhere can enter at
 * toRecognition if they carry a text and a span in milliseconds.
 */
import type { StoredShot } from '../../common/records/remix'

interface Word {
  text: string
  punctuation: string
  begin_time: number
  end_time: number
}
interface RecognisedSentence {
  text: string
  scene: string
  begin_time: number
  end_time: number
  words: Word[]
}
export interface Recognition {
  sentences: RecognisedSentence[]
}
/** A sentence and the span in which it is spoken. */
export interface Heard {
  text: string
  startMs: number
  endMs: number
  scene?: string
}

// Nobody listens here: a talk that could belong to any product film, as long as the video.
const OPENING = { text: '先别划走，这个好东西我一定要分享给你', scene: '主播正对镜头，语气热情' }
const CLOSING = { text: '喜欢的朋友点个关注，我们下期再见', scene: '主播挥手，画面停在产品上' }
/**
 * Taken in order, then from the top again: 50 seconds make 10 shots, which together with opening
 * and closing use each line once.
 */
const MIDDLE = [
  { text: '之前我也踩过很多坑，直到朋友推荐了它', scene: '使用前的烦恼场景' },
  { text: '第一眼看到就觉得很有质感，细节做得很用心', scene: '产品特写，缓慢推近' },
  { text: '拿在手里大小刚刚好，出门放包里也不占地方', scene: '手持展示，放进包里' },
  { text: '用了一个星期，最明显的感觉就是省心', scene: '日常使用过程' },
  { text: '家里人用过之后，都来问我要链接', scene: '家人一起使用，气氛轻松' },
  { text: '同样的价格，很难再找到这么好用的', scene: '与同类产品并排对比' },
  { text: '材质摸起来很舒服，清洗也特别方便', scene: '材质特写，流水冲洗' },
  { text: '不管是自己用还是送人，都很拿得出手', scene: '礼盒包装展示' },
]
const SHOT_SECONDS = 5

/** Shots of about five seconds over the whole length. */
export function listen(durationMs: number): Heard[] {
  const count = Math.max(1, Math.round(durationMs / 1000 / SHOT_SECONDS))
  return Array.from({ length: count }, (_, index) => {
    const last = index === count - 1 && count > 1
    const line = index === 0 ? OPENING : last ? CLOSING : MIDDLE[(index - 1) % MIDDLE.length]
    // Both borders come from one formula, so a shot ends exactly where the next begins and the
    // last ends at durationMs: 12500 ms make 3 shots with borders at 0, 4167, 8333 and 12500.
    const [startMs, endMs] = [index, index + 1].map((place) => Math.round((place * durationMs) / count))
    return { text: '', scene: '', ...line, startMs: startMs ?? 0, endMs: endMs ?? 0 }
  })
}

/**
 * These are the marks of the pattern in toWords; one missing here would stay in the word and take
 * up time.
 */
const PUNCTUATION = /^[，。！？、；,.!?;]/

/** Words of two letters, each with the mark behind it; their times share the span by length. */
function toWords({ text, startMs, endMs }: Heard): Word[] {
  const pieces = text.match(/[^，。！？、；,.!?;\s]{1,2}[，。！？、；,.!?;]?/gu) ?? []
  const letters = pieces.map((piece) => [...piece].filter((char) => !PUNCTUATION.test(char)).join(''))
  const total = letters.reduce((sum, word) => sum + [...word].length, 0)
  // 很好，买 over 0 to 900 ms has three letters, so 很好 gets 0 to 600 and 买 gets 600 to 900; marks take
  // no time.
  const timeAt = (place: number) => Math.round(startMs + ((endMs - startMs) * place) / Math.max(1, total))
  let place = 0
  return letters.map((word, index) => {
    const begin = place
    place += [...word].length
    const punctuation = (pieces[index] ?? '').slice(word.length)
    return { text: word, punctuation, begin_time: timeAt(begin), end_time: timeAt(place) }
  })
}

export const toRecognition = (heard: Heard[]): Recognition => ({
  sentences: heard.map((sentence) => ({
    text: sentence.text,
    scene: sentence.scene ?? '',
    begin_time: sentence.startMs,
    end_time: sentence.endMs,
    words: toWords(sentence),
  })),
})

/**
 * Ids come from the task and the position, so a second run for the same task gives the same ids.
 */
export const toShots = (taskId: number, { sentences }: Recognition): StoredShot[] =>
  sentences.map(({ text, scene, begin_time: startMs, end_time: endMs }, index) => ({
    shotId: `${taskId}-${index + 1}`,
    shotName: `分镜${index + 1}`,
    sort: index + 1,
    sceneDesc: scene,
    startMs,
    endMs,
    suggestedDurationMs: endMs - startMs,
    scriptText: text,
    rewriteTexts: text ? [text] : [],
  }))
