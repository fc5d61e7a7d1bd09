// Answers as services for speech and writing do, so that the application's own models can be tried without an account.
import { BareJson } from './base/page'
import { everyone, type Family } from './base/routes'
import { answer, rewrite } from './remix/copywriting'
import { listen } from './remix/recognition'

const SOUND_BYTES_PER_SECOND = 16_000
const SENTENCES_PER_SHOT = 2

type Part = { type?: string; text?: string; input_audio?: { data?: string } }

/** The sound is not listened to; only its length counts. */
function transcript(data: string): string {
  const seconds = (data.length * 0.75) / SOUND_BYTES_PER_SECOND
  return listen(seconds * 1000)
    .map(({ text }) => `${text}。`)
    .join('')
}

interface AskedShot {
  name?: string
  原文?: string
}

function asksForVersions(question: string): { shots: AskedShot[]; count: number } | undefined {
  const [, list = ''] = /分镜：(\[.*\])$/m.exec(question) ?? []
  const count = Number(/每个分镜写 (\d+) 条/.exec(question)?.[1])
  try {
    return list && count ? { shots: JSON.parse(list), count } : undefined
  } catch {
    return undefined
  }
}

function reply(question: string): string {
  const versions = asksForVersions(question)
  if (versions) {
    const { shots, count } = versions
    return JSON.stringify({ shots: shots.map((shot) => ({ name: shot.name, lines: rewrite(shot.原文 ?? '', count) })) })
  }
  const sentences = question.match(/^\d+\. /gm)?.length ?? 0
  if (sentences && question.includes('JSON 数组')) {
    const ends = Array.from({ length: sentences }, (_, index) => index + 1)
    return JSON.stringify(ends.filter((end) => end % SENTENCES_PER_SHOT === 0 || end === sentences))
  }
  return answer(question)
}

export const models: Family = {
  'POST /api/models/chat/completions': everyone(({ input }) => {
    const content = input.records('messages').at(-1)?.fields.content
    const parts: Part[] = Array.isArray(content) ? content : [{ type: 'text', text: String(content ?? '') }]
    const sound = parts.find((part) => part.type === 'input_audio')?.input_audio?.data
    const text = sound ? transcript(sound) : reply(parts.map((part) => part.text ?? '').join('\n'))
    return new BareJson({ choices: [{ message: { role: 'assistant', content: text } }] })
  }),
}
