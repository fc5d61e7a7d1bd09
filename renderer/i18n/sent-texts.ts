import { SENT_TEXTS } from './en/sent-texts'

const toPattern = (text: string) => {
  const literal = text.replace(/[\\^$.*+?()[\]|/]/g, '\\$&')
  return new RegExp(`^${literal.replace(/\{(\w+)\}/g, '(?<$1>.+?)')}$`, 's')
}

/** Between the parts of a text that was put together, such as "a.mp4：文件为空；b.mp4：文件为空". */
const JOINTS = [
  ['；', '; '],
  ['：', ': '],
  ['、', ', '],
  [' · ', ' · '],
] as const

const TEMPLATES = Object.entries(SENT_TEXTS)
  .filter(([chinese]) => chinese.includes('{'))
  .map(([chinese, english]) => [toPattern(chinese), english] as const)

/** What is unknown, such as the name of a file, stays as it is. */
export function sentTextInEnglish(text: string): string {
  if (!/\p{Script=Han}/u.test(text)) return text
  const known = SENT_TEXTS[text]
  if (known) return known
  for (const [pattern, english] of TEMPLATES) {
    const values = pattern.exec(text)?.groups
    if (values) return english.replace(/\{(\w+)\}/g, (_, name: string) => sentTextInEnglish(values[name] ?? ''))
  }
  for (const [chinese, english] of JOINTS) {
    const at = text.indexOf(chinese)
    if (at < 0) continue
    const parts = [text.slice(0, at), text.slice(at + chinese.length)]
    const told = parts.map(sentTextInEnglish)
    if (told.join() !== parts.join()) return told.join(english)
  }
  return text
}
