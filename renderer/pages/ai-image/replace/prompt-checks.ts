// The AI's texts are cleaned of what it says about them, and checked for the mistakes that it is known to make.
import type { I18nKey } from '../../../i18n/translate'

const ABOUT_THE_TEXT = [
  /^图1[中里]?(?:没有|未检测到|不存在).*文字/,
  /^(?:无需|不需要)进行?文字替换/,
  /^(?:最终|完整)?提示词[:：]?$/,
]

export const cleanMergedPrompt = (text: string): string =>
  text
    .replaceAll('\r\n', '\n')
    .split('\n')
    .filter((line) => !ABOUT_THE_TEXT.some((pattern) => pattern.test(line.trim())))
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()

const REPLACE_GARMENT_PATTERN =
  /开衫|外套|上衣|卫衣|毛衣|针织|衬衫|T恤|裙子|连衣裙|裤子|裤|鞋|包包|背包|手提包|斜挎包|单肩包|双肩包|腰包|钱包|手包|托特包|帽子|帽|首饰|项链|耳环|手链|围巾|西装|大衣|背心|吊带|风衣|夹克/
const REPLACE_SCENE_OBJECT_PATTERN = /蛋糕|桌子|桌上|椅子|杯子|盘子|碗|食物|家具|墙|窗|花|灯|地面|沙发|床|柜子/
const REPLACE_ON_BODY_PATTERN = /身上|穿着|穿|佩戴|戴|手上/
const REPLACEMENT = /将图\d+中?([^。；;\n]{1,80}?)替换为图\d+中?([^。；;\n]{1,80})/g
const LONGEST_QUOTE = 56

interface PromptWarning {
  key: Extract<I18nKey, 'aiImage.warn.placeholder' | 'aiImage.warn.target'>
  /** The passage that looks wrong. */
  text: string
}

export function checkReplicatePrompt(prompt: string): PromptWarning | undefined {
  if (/图[NX]/.test(prompt)) return { key: 'aiImage.warn.placeholder', text: '图N' }
  for (const [passage, target = '', source = ''] of prompt.matchAll(REPLACEMENT)) {
    const isWrong =
      REPLACE_GARMENT_PATTERN.test(source) &&
      REPLACE_SCENE_OBJECT_PATTERN.test(target) &&
      !REPLACE_ON_BODY_PATTERN.test(target)
    if (!isWrong) continue
    const text = passage.length > LONGEST_QUOTE ? `${passage.slice(0, LONGEST_QUOTE)}…` : passage
    return { key: 'aiImage.warn.target', text }
  }
  return undefined
}
