import { failureText, NETWORK_FLUCTUATION_MSG, toUserFacingErrorMessage } from '../../../common/errors'

export type ToastTone = 'info' | 'success' | 'warning' | 'error'

// Tried in this order: "已保存…失败" is a failure, "请先保存" a warning.
const TONE_WORDS: readonly [ToastTone, RegExp][] = [
  ['error', /失败|错误|异常|超时|出错|无法|failed|error|timeout/i],
  [
    'warning',
    /请先|请选择|请填写|请输入|不能|不可|仅支持|不足|注意|未选择|^(?:please|choose|select|enter|paste)\b|\bcannot\b/i,
  ],
  [
    'success',
    /成功|已完成|已保存|已复制|已导出|已开始|已删除|已恢复|已添加|已更新|已应用|已生成|已发送|copied|saved|success|done|\b(?:added|applied|deleted|exported|generated|restored|updated)\b/i,
  ],
]

export const guessTone = (text: string): ToastTone => TONE_WORDS.find(([, words]) => words.test(text))?.[0] ?? 'info'

/** Any value is taken; what a user can't read becomes the one sentence about the network. */
export function toastText(message: unknown): string {
  try {
    return toUserFacingErrorMessage(failureText(message))
  } catch {
    return NETWORK_FLUCTUATION_MSG
  }
}

export function toastDurationMs(text: string, tone: ToastTone): number {
  const base = tone === 'error' ? 4000 : 2200
  return Math.min(9000, base + Math.max(0, [...text].length - 16) * 90)
}
