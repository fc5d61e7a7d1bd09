import { burst, drawing, heart, letters, PAINTS, type Paint, shape, shine, sparkle } from './shapes'

export interface Sticker {
  title: string
  description: string
  svg: string
}
export interface StickerGroup {
  name: string
  stickers: Sticker[]
}

const seal = (title: string, paint: Paint, points: number, depth: number, turn = -8): Sticker => ({
  title,
  description: `${title}角标`,
  svg: drawing(paint, shape(burst(points, depth)) + letters(title, { size: 128, ink: paint.ink, turn })),
})

const ribbon = (title: string, paint: Paint): Sticker => ({
  title,
  description: `${title}飘带`,
  svg: drawing(
    paint,
    `${shape('M24 196 L456 168 L420 240 L456 312 L24 340 L60 268Z', 12)}${letters(title, { y: 252, size: 104, ink: paint.ink, turn: -3.5 })}`,
  ),
})

const TAG =
  'M70 96 H300 Q322 96 338 112 L440 218 Q458 240 440 262 L338 368 Q322 384 300 384 H70 Q40 384 40 354 V126 Q40 96 70 96Z'
const priceTag = (title: string, paint: Paint): Sticker => ({
  title,
  description: '价格标签',
  svg: drawing(
    paint,
    `${shape(TAG)}<circle cx="382" cy="240" r="20" fill="#fff"/>${letters(title, { x: 200, size: 330 / (title.length + 0.6), ink: paint.ink })}`,
  ),
})

const BUBBLES = {
  round:
    'M240 62 C372 62 446 128 446 214 C446 300 372 366 240 366 C222 366 204 365 188 362 L108 428 L122 340 C64 312 34 268 34 214 C34 128 108 62 240 62Z',
  square:
    'M72 90 H408 Q444 90 444 126 V302 Q444 338 408 338 H330 L280 418 L252 338 H72 Q36 338 36 302 V126 Q36 90 72 90Z',
}
const bubble = (title: string, kind: keyof typeof BUBBLES, paint: Paint): Sticker => ({
  title,
  description: '对话气泡',
  svg: drawing(
    paint,
    shape(BUBBLES[kind]) + letters(title, { y: 214, size: 300 / Math.max(3, [...title].length), ink: paint.ink }),
  ),
})

const ARROWS = {
  弯箭头: 'M60 372 C70 210 170 132 300 138 L296 66 L440 178 L312 296 L308 222 C220 216 150 268 132 388Z',
  向下箭头: 'M176 50 H304 V236 H398 L240 428 L82 236 H176Z',
  向右箭头: 'M46 176 H262 V88 L438 240 L262 392 V304 H46Z',
  双箭头: 'M44 96 L150 96 L256 240 L150 384 L44 384 L150 240Z M222 96 L328 96 L434 240 L328 384 L222 384 L328 240Z',
}
const arrow = (title: keyof typeof ARROWS, paint: Paint): Sticker => ({
  title,
  description: '指示箭头',
  svg: drawing(paint, shape(ARROWS[title])),
})

const sketch = (title: string, colour: string, paths: string[], width = 20): Sticker => ({
  title,
  description: '手绘标记',
  svg: drawing(
    PAINTS.red,
    paths
      .map(
        (d) =>
          `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`,
      )
      .join(''),
  ),
})

const CONFETTI = ['#ff5a5f', '#ffb800', '#00c8d2', '#8b5cf6', '#34c759', '#ff7ab6']
const confetti = Array.from({ length: 34 }, (_, index) => {
  const [x, y] = [40 + ((index * 137) % 400), 40 + ((index * 89 + index * index * 7) % 400)]
  const piece = index % 3 ? `<rect x="-9" y="-15" width="18" height="30" rx="4"/>` : '<circle r="11"/>'
  return `<g transform="translate(${x} ${y}) rotate(${index * 47})" fill="${CONFETTI[index % CONFETTI.length]}">${piece}</g>`
}).join('')

const FACE = `<circle cx="240" cy="240" r="190" fill="url(#body)" stroke="#fff" stroke-width="14"/>${shine}`

export const STICKERS: StickerGroup[] = [
  {
    name: '促销角标',
    stickers: [
      seal('新品', PAINTS.red, 16, 0.86),
      seal('限时', PAINTS.orange, 10, 0.78),
      seal('爆款', PAINTS.pink, 20, 0.9),
      seal('包邮', PAINTS.teal, 14, 0.86),
      ribbon('限时特惠', PAINTS.red),
      ribbon('买一送一', PAINTS.yellow),
      priceTag('5折', PAINTS.red),
      priceTag('9.9元', PAINTS.yellow),
    ],
  },
  {
    name: '指示箭头',
    stickers: [
      arrow('弯箭头', PAINTS.yellow),
      arrow('向下箭头', PAINTS.red),
      arrow('向右箭头', PAINTS.teal),
      arrow('双箭头', PAINTS.orange),
    ],
  },
  {
    name: '对话气泡',
    stickers: [
      bubble('好用！', 'round', PAINTS.white),
      bubble('真的绝了', 'round', PAINTS.yellow),
      bubble('划重点', 'square', PAINTS.blue),
      bubble('听我说', 'square', PAINTS.pink),
      bubble('？？？', 'round', PAINTS.teal),
    ],
  },
  {
    name: '爱心表情',
    stickers: [
      {
        title: '爱心',
        description: '红色爱心',
        svg: drawing(PAINTS.red, `${shape(heart(240, 250, 200))}<g transform="translate(-12 34)">${shine}</g>`),
      },
      {
        title: '小心心',
        description: '三颗爱心',
        svg: drawing(
          PAINTS.pink,
          shape(heart(170, 290, 118)) + shape(heart(330, 190, 92)) + shape(heart(190, 104, 56), 10),
        ),
      },
      {
        title: '笑脸',
        description: '开心笑脸',
        svg: drawing(
          PAINTS.yellow,
          `${FACE}<g fill="#5a2b00"><ellipse cx="176" cy="206" rx="20" ry="30"/><ellipse cx="304" cy="206" rx="20" ry="30"/><path d="M136 270 Q240 300 344 270 Q330 376 240 376 Q150 376 136 270Z"/></g><path d="M186 350 Q240 312 294 350 Q270 376 240 376 Q210 376 186 350Z" fill="#ff5a5f"/>`,
        ),
      },
      {
        title: '星星眼',
        description: '喜欢到冒星星',
        svg: drawing(
          PAINTS.yellow,
          `${FACE}<g fill="#ff3b30"><path d="${burst(5, 0.45, 56, 168, 206)}"/><path d="${burst(5, 0.45, 56, 312, 206)}"/></g><path d="M160 296 Q240 372 320 296" fill="none" stroke="#5a2b00" stroke-width="20" stroke-linecap="round"/>`,
        ),
      },
    ],
  },
  {
    name: '装饰点缀',
    stickers: [
      {
        title: '闪光',
        description: '闪亮星光',
        svg: drawing(
          PAINTS.yellow,
          shape(sparkle(210, 260, 176), 10) + shape(sparkle(384, 118, 78), 8) + shape(sparkle(94, 92, 50), 6),
        ),
      },
      { title: '星星', description: '金色星星', svg: drawing(PAINTS.yellow, shape(burst(5, 0.52))) },
      { title: '彩纸', description: '庆祝彩纸', svg: drawing(PAINTS.red, confetti) },
      sketch('圈重点', '#ff3b30', ['M400 150 C300 40 60 80 44 236 C30 390 250 430 372 360 C470 300 460 150 330 96']),
      sketch('下划线', '#ffb800', ['M40 226 C150 196 320 192 442 210', 'M92 286 C200 262 300 262 396 274'], 26),
      sketch('打勾', '#34c759', ['M70 250 L196 376 L416 112'], 52),
    ],
  },
]
