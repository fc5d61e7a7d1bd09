/*
 * Makes selling texts from fixed lists: variants of a line, whole shot lists, product features and
 * answers to chat questions. Whether a text contains a Han character decides between the Chinese
 * and the English lists. rewrite is the base: it fills in a blank line, puts in the product's
 * name, sets the opening aside and swaps words. writeTemplate lays the beats of a story over the
 * shots and gets further lines from rewrite. Nothing is random or kept between calls, so equal
 * input gives equal output.
 */
import type { AiTemplateRow } from '../../common/records/remix'

// Nobody writes here: words are exchanged for others of the same meaning, and openings for other openings.

const OPENINGS = [
  '',
  '说真的，',
  '姐妹们，',
  '别划走，',
  '很多人问我，',
  '悄悄告诉你，',
  '划重点，',
  '真心建议，',
  '你敢信吗，',
  '实话实说，',
]
/**
 * The first word of a row is looked for, the other two may replace it. Rows work from top to
 * bottom on the text as changed so far. In the odd variants, the only ones that swap words, a word
 * of even length takes its last alternative and one of odd length its first: 分享 becomes 安利, 一定要
 * becomes 记得.
 */
const SYNONYMS = [
  ['分享', '推荐', '安利'],
  ['推荐', '安利', '分享'],
  ['特别', '真的很', '超级'],
  ['一定要', '记得', '千万要'],
  ['喜欢的', '心动的', '想要的'],
  ['好用', '顺手', '省心'],
  ['第一眼', '刚拿到', '一打开'],
  ['赶紧', '抓紧', '马上'],
  ['很难', '不容易', '真没见过'],
  ['好东西', '宝藏', '好物'],
  ['最明显的感觉', '最大的变化', '最直接的感受'],
]
/**
 * The measure word may be absent, and without a g flag only the first mention is replaced: with
 * the name 杯子, 这个好东西 becomes 这款杯子.
 */
const THIS_PRODUCT = /这(?:个|款|瓶|支|件|套)?(?:产品|好东西|东西|宝贝)/

/**
 * The empty first entry makes rewrite fall back to the line's own opening. The others end in a
 * space because opening and rest are joined with nothing between them.
 */
const ENGLISH_OPENINGS = [
  '',
  'Honest truth. ',
  'Listen up. ',
  "Don't scroll. ",
  'You asked for it. ',
  'Here is a secret. ',
  'Take note. ',
  'Trust me on this. ',
  'Would you believe it? ',
  'No joke. ',
]
const ENGLISH_SYNONYMS = [
  ['really', 'truly', 'honestly'],
  ['love', 'adore', 'enjoy'],
  ['friends', 'colleagues', 'neighbours'],
  ['found', 'discovered', 'came across'],
]

interface Product {
  name: string
  intro?: string
}

const isChinese = (text: string) => /\p{Script=Han}/u.test(text)

/** What says nothing yet is written about the product. */
function sourceOf(line: string, { name = '', intro = '' }: Partial<Product> = {}): string {
  if (line.trim()) return line.trim()
  if (!name || isChinese(name + intro)) return `${name || '它'}，${intro.slice(0, 20) || '用过就离不开'}`
  return `${name}: ${intro || 'once you have tried it, you will not go without'}`
}

/** What a line begins with, and the rest of it. */
function splitOpening(text: string, openings: readonly string[]): [opening: string, rest: string] {
  const own = openings.find((opening) => opening && text.startsWith(opening))
  // In Chinese, two to six characters before a comma also count as an opening if at least six more
  // follow the comma, so a very short line stays whole.
  const opening = own ?? (isChinese(text) ? /^[^，,]{2,6}[，,](?=.{6})/s.exec(text)?.[0] : undefined) ?? ''
  return [opening, text.slice(opening.length)]
}

/** Variants of a line, each different, about as long as the line itself. */
export function rewrite(line: string, count: number, product?: Product): string[] {
  const source = sourceOf(line, product)
  const [openings, synonyms] = isChinese(source) ? [OPENINGS, SYNONYMS] : [ENGLISH_OPENINGS, ENGLISH_SYNONYMS]
  const body = product?.name ? source.replace(THIS_PRODUCT, `这款${product.name}`) : source
  const [opening, rest] = splitOpening(body, openings)
  return Array.from({ length: count }, (_, index) => {
    // For 先别划走，这个好东西我一定要分享给你 without a product, turn 1 gives 说真的，这个宝藏我记得安利给你 and turn 2 gives
    // 姐妹们，这个好东西我一定要分享给你. Turn 10 comes round to the empty entry and returns the line with its own
    // opening; from turn 11 on the texts repeat.
    const turn = index + 1
    const changed = synonyms.reduce((text, [word = '', ...others]) => {
      const other = others[(turn + word.length) % others.length] ?? word
      return text.includes(word) && turn % 2 ? text.replace(word, other) : text
    }, rest)
    return `${openings[turn % openings.length] || opening}${changed}`
  })
}

export interface TemplateWishes {
  businessName: string
  mainProduct: string
  location: string
  audience: string
  features: string
  keyword: string
  shotCount: number
  lineCount: number
  /** One text per shot to write anew, in place of a fresh script. */
  sourceScripts: string[]
}

/**
 * An empty part becomes an empty array, which flatMap drops, so “轻便, 耐用、” gives two parts.
 */
const parts = (text: string) => text.split(/[，,、；;\n]/).flatMap((part) => part.trim() || [])

interface Beat {
  line: string
  scene: string
}

/** Hook, need, product, features, proof, offer: what a short selling film is made of. */
function plot({ businessName, mainProduct, location, audience, features, keyword }: Partial<TemplateWishes>): Beat[] {
  const product = mainProduct || '这款产品'
  // Each feature becomes a beat of its own, so the story grows with the list. Without features two
  // stock points stand in, which makes seven beats.
  const points = parts(features ?? '')
  const place = location ? `在${location}` : '在家'
  return [
    {
      line: `${audience || '朋友们'}，如果你也在找${keyword || product}，这条一定要看完`,
      scene: '主播正对镜头，语气热情',
    },
    { line: `之前试过很多，不是太贵就是不好用，直到遇见${businessName || '这家店'}`, scene: '使用前的烦恼场景' },
    { line: `就是这个${product}，第一眼看到就很有好感`, scene: `${product}特写，缓慢推近` },
    ...(points.length ? points : ['做工扎实', '用着省心']).map((point) => ({
      line: `它最打动我的一点就是${point}，用过的人都懂`,
      scene: `展示“${point}”的细节`,
    })),
    { line: `${place}用了一段时间，身边的人都来问我要链接`, scene: '日常使用过程，气氛轻松' },
    { line: `现在到${businessName || '店里'}就能体验，喜欢的赶紧安排`, scene: '产品与优惠信息同框' },
  ]
}

/** The same story for whoever writes in English. */
function englishPlot({ businessName, mainProduct, location, audience, features }: Partial<TemplateWishes>): Beat[] {
  return [
    {
      line: `Stop scrolling${audience ? `, ${audience}` : ''}: this is worth ten seconds`,
      scene: 'Host looks into the camera, lively',
    },
    { line: 'I tried many others, and they all let me down', scene: 'The trouble before, in daily life' },
    {
      line: `Then I found ${[mainProduct || 'this', businessName && `at ${businessName}`].filter(Boolean).join(' ')}`,
      scene: `Close-up of ${mainProduct || 'the product'}, slowly closer`,
    },
    ...parts(features ?? '').map((point) => ({
      line: `What won me over: ${point}`,
      scene: `Show it up close: ${point}`,
    })),
    {
      line: `After a week friends${location ? ` from ${location}` : ''} began to ask where I got it`,
      scene: 'The product in use, relaxed',
    },
    {
      line: businessName ? `Come to ${businessName} and try it yourself` : 'Tap the link below and try it yourself',
      scene: 'Product and offer side by side',
    },
  ]
}

/** So many beats of a story, which always keeps its end. */
const tell = (story: Beat[], count: number): Beat[] =>
  Array.from({ length: count }, (_, index) => {
    // The end is kept out of the modulo, so it comes only as the last of several shots. With seven
    // beats, three shots take beats 0, 1 and 6, and ten shots take 0 to 5, then 0, 1, 2 and 6. A
    // single shot gets the hook. A story needs at least two beats, or the modulo is by zero.
    const place = index === count - 1 && count > 1 ? story.length - 1 : index % (story.length - 1)
    return story[place] ?? { line: '', scene: '' }
  })

/** The lines of a shot stand for each other, so each new one is written after one of them. */
function rewriteLines(source: string, count: number): string[] {
  const lines = source.split('\n').filter((line) => line.trim())
  // Each index takes its own variant: two source lines and a count of 3 give variant 1 of the
  // first, 2 of the second and 3 of the first. If no line has text, rewrite starts from an empty
  // one.
  return Array.from({ length: count }, (_, index) => rewrite(lines[index % lines.length] ?? '', count)[index] ?? '')
}

const storyFor = (wishes: TemplateWishes): Beat[] => {
  const told = wishes.businessName + wishes.mainProduct
  // English needs a business or product name, and no Han character in either; with both empty the
  // story is Chinese.
  return told && !isChinese(told) ? englishPlot(wishes) : plot(wishes)
}

export function writeTemplate(wishes: TemplateWishes): AiTemplateRow[] {
  const { shotCount, lineCount, sourceScripts, mainProduct } = wishes
  return tell(storyFor(wishes), shotCount).map(({ line, scene }, index) => {
    // Source texts pair with shots by position. Where one is empty or absent, the beat's line and
    // lineCount - 1 variants of it are used. The scene comes from the story in both cases.
    const source = sourceScripts[index]
    const lines = source
      ? rewriteLines(source, lineCount)
      : [line, ...rewrite(line, lineCount - 1, { name: mainProduct })]
    return { scriptNo: index + 1, lines, sceneDesc: scene }
  })
}

const chineseFeatures = (business: string, product: string): string[] => [
  `${product || '产品'}当天现做`,
  '用料看得见',
  '老顾客回购多',
  '价格实在不套路',
  '新手也能轻松上手',
  '送礼自用都合适',
  `${business || '本店'}支持售后`,
  '细节做得很用心',
  '下单当天发货',
  '不满意可以退',
]

const ENGLISH_FEATURES = [
  'Made fresh every day',
  'You can see what goes in',
  'Customers keep coming back',
  'Fair prices without tricks',
  'Easy for beginners',
  'A gift that suits everybody',
  'Friendly help after the sale',
  'Care in every detail',
  'Ships the same day',
  'Money back if you are not happy',
]
export const suggestFeatures = (business: string, product: string): string[] =>
  business + product && !isChinese(business + product) ? ENGLISH_FEATURES : chineseFeatures(business, product)

const ASKS_FOR_SCRIPT =
  /(?:写|生成).*(?:分镜|脚本|口播)|\b(?:write|create|generate|make)\b.*\b(?:script|shots?|voice-?over)\b/is
const ASKED_SHOTS = /(\d+)\s*(?:个?分镜|shots?\b)/i
const MOST_SHOTS = 30

/** Shot by shot in words, with a heading for each, so that the page finds them again. */
function writeScript(question: string, inChinese: boolean): string {
  // No number means 3 shots; “0 shots” is raised to 1 and “100 shots” cut to 30.
  const count = Math.min(MOST_SHOTS, Math.max(1, Number(ASKED_SHOTS.exec(question)?.[1] ?? 3)))
  const story = inChinese ? plot({}) : englishPlot({})
  const [shot, line, scene] = inChinese ? ['分镜', '台词：', '画面：'] : ['Shot ', 'Line: ', 'Picture: ']
  return tell(story, count)
    .map((beat, index) => [`${shot}${index + 1}`, line + beat.line, scene + beat.scene].join('\n'))
    .join('\n\n')
}

/** Questions ask for short lines, one per line, for a script, or for advice. */
export function answer(question: string): string {
  const [, business = '', product = ''] = /商家「(.*?)」的主营项目「(.*?)」/.exec(question) ?? []
  // This comes before the test for a script, so a question with 卖点 in it gets short lines even if
  // it also asks for a 脚本.
  if (product || /短句|卖点|特色/.test(question)) return suggestFeatures(business, product).join('\n')
  const inChinese = isChinese(question)
  if (ASKS_FOR_SCRIPT.test(question)) return writeScript(question, inChinese)
  const topic = question.replace(/\s+/g, ' ').slice(0, 40)
  const advice = inChinese
    ? [
        `关于“${topic}”，可以按这个思路来写：`,
        '1. 开头三秒直接说出观众的困扰，让人停下来；',
        '2. 中间只讲一个最强的卖点，配上真实的使用画面；',
        '3. 结尾给出明确的行动，比如点赞收藏或者下单。',
        '把台词控制在每个分镜二十个字左右，节奏会更紧凑。',
      ]
    : [
        `Some thoughts on “${topic}”:`,
        '1. Name the viewer’s trouble in the first three seconds, so that they stop.',
        '2. Tell of one strong point only, and show the product in real use.',
        '3. End with something to do: like, save or order.',
        'About ten words for each shot keep the rhythm tight.',
      ]
  return advice.join('\n')
}
