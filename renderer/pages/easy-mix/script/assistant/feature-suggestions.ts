/*
 * Finds at most ten short selling points for a product. The suggestion service is tried first,
 * then the chat with a written question. If neither gives a line, two sentences with the product's
 * name and the eight general ones are returned, and the error of the first call goes into their
 * tip.
 */
import { extractErrorText } from '../../../../../common/errors'
import { translate } from '../../../../i18n/translate'
import type { TemplateCategory } from './template-form'

const MOST_SUGGESTIONS = 10
const GENERAL = [
  '高性价比，体验更划算',
  '本地口碑好，回头客多',
  '服务贴心，到店即享',
  '分量实在，吃着过瘾',
  '口味地道，老少皆宜',
  '出餐快，不用久等',
  '环境干净，坐着舒服',
  '回头客多，闭眼冲不踩雷',
]

export interface FeatureSuggestions {
  chips: string[]
  /** Set when nobody could be asked. */
  tip?: string
}

/** Never fails: where the service has nothing, its chat is asked, and then there are general ones. */
export async function suggestFeatures(
  businessName: string,
  mainProduct: string,
  category: TemplateCategory,
): Promise<FeatureSuggestions> {
  let reason = ''
  try {
    const chips = await window.remix.suggestAiFeatures({ businessName, mainProduct, category })
    return { chips: chips.slice(0, MOST_SUGGESTIONS) }
  } catch (failure) {
    reason = extractErrorText(failure)
  }
  const question = `根据商家「${businessName}」的主营项目「${mainProduct}」，写出 10 条短视频口播可用的特色短句，每条不超过 16 个字，直接每行一条，不要编号和解释。`
  // A failed chat counts as an empty answer, which leaves no chips and leads to the general ones.
  const answer = await window.remix.aiChat(question).catch(() => '')
  // Each line that is not blank becomes a chip without its number: 2、出餐快 becomes 出餐快.
  const chips = answer
    .split('\n')
    .map((line) => line.replace(/^\s*\d+\s*[.、)]\s*/, '').trim())
    .filter(Boolean)
  if (chips.length) return { chips: chips.slice(0, MOST_SUGGESTIONS) }
  return {
    chips: [`${mainProduct}精选原料，品质稳定`, `${mainProduct}现做现卖，新鲜看得见`, ...GENERAL],
    tip: reason
      ? translate('scriptAssistant.suggestFallbackReason', { reason })
      : translate('scriptAssistant.suggestFallback'),
  }
}
