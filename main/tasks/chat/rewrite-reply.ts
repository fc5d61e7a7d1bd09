// What the model writes, read into lines for each shot.
import type { AiChatRequest, ShotReply } from '../../../common/records/remix'
import { jsonInAnswer } from '../script/chat-completion'

export type AskedShot = AiChatRequest['shots'][number]
const TALK_CHARS = 24
const NUMBER = /^\s*\d+\s*[.、．:：)）]\s*/

const withoutNumber = (line: unknown): string => (typeof line === 'string' ? line.replace(NUMBER, '').trim() : '')

/** Every shot's lines in the form asked for, {"shots": [{"name", "lines"}]}; a text says what is wrong with it. */
export function readRewrite(answer: string, shots: AskedShot[], count: number): ShotReply[] | string {
  const written = (jsonInAnswer(answer) as { shots?: unknown } | undefined)?.shots
  if (!Array.isArray(written)) return '不是约定的 JSON'
  return completeReplies(shots, count, ({ name }, index) => {
    const shot =
      written.find((one) => one?.name === name) ?? (written.length === shots.length ? written[index] : undefined)
    return Array.isArray(shot?.lines) ? shot.lines : []
  })
}

/** "分镜12" does not name "分镜1". */
const names = (line: string, name: string) => line.includes(name) && !/^\d/.test(line.split(name)[1] ?? '')

/** Numbered lines below the shots' names, as models write them when they forget the form. */
export function readNumberedLines(answer: string, shots: AskedShot[], count: number): ShotReply[] | string {
  const lines = answer.split('\n')
  const heads = shots.map(({ name }) => lines.findIndex((line) => !NUMBER.test(line) && names(line, name)))
  return completeReplies(shots, count, (_shot, index) => {
    const head = heads[index] ?? -1
    if (head < 0 && shots.length > 1) return []
    const next = Math.min(...heads.filter((other) => other > head), lines.length)
    return lines.slice(head + 1, next).filter((line) => NUMBER.test(line))
  })
}

function completeReplies(
  shots: AskedShot[],
  count: number,
  linesOf: (shot: AskedShot, index: number) => unknown[],
): ShotReply[] | string {
  const replies: ShotReply[] = []
  for (const [index, shot] of shots.entries()) {
    const lines = linesOf(shot, index).map(withoutNumber).filter(Boolean)
    if (lines.length < count) return `${shot.name}只有 ${lines.length} 条，应为 ${count} 条`
    replies.push({
      shotName: shot.name,
      lines: lines.slice(0, count).map((line, place) => `${place + 1}. ${line}`),
      sceneDesc: sceneFor(shot),
      shotIndex: Number(/分镜\s*(\d+)/.exec(shot.name)?.[1] ?? 0),
    })
  }
  return replies
}

function sceneFor({ sceneDesc, talk }: AskedShot): string {
  if (sceneDesc?.trim()) return sceneDesc.trim()
  const beginning = [...(talk ?? '').trim()].slice(0, TALK_CHARS).join('')
  return beginning ? `根据口播「${beginning}」设计贴合画面` : '根据台词内容设计贴合画面'
}
