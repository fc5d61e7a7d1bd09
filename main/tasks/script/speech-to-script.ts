// The words of a video as script shots, through model services of the user's own.

import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { LogLine, PhaseProgress } from '../../../common/records/core'
import type { SmartParseResult, SpeechSegment } from '../../../common/records/remix'
import { reasonOf } from '../../core/failures'
import { safeFileName } from '../../core/safe-name'
import { allInPool } from '../../core/waiting'
import { extractAudioToMp3 } from '../../media/audio-assets'
import { probeMedia } from '../../media/probe'
import { runFfmpegBuffered } from '../../media/run-ffmpeg'
import { inWorkFolder } from '../../media/work-folders'
import { completeChat, jsonInAnswer } from './chat-completion'
import { type ModelService, readLocalSecrets, requireService } from './local-secrets'
import { groupSentences, type SpokenPiece, toSentences } from './sentences'

const PIECE_SECONDS = 60
const PIECES_AT_ONCE = 3
const ASR_PROMPT = '请逐字转写这段音频中的口播内容，并加上标点。只输出转写文本；没有人声时什么都不要输出。'
const SEGMENT_PROMPT =
  '下面是一条短视频口播的逐句文本，每行以编号开头。请按语义把相邻的句子合并成脚本分镜，每个分镜表达一个完整的意思。只输出一个 JSON 数组，依次写出每个分镜最后一句的编号，例如 [1,4,6]，数组必须以最后一句的编号结尾。'

type Pipeline = SmartParseResult['pipeline']
export interface ScriptJob {
  onProgress(progress: PhaseProgress): void
  onLog(line: LogLine): void
}

/** Fails before any work when a service is not set up. */
export async function openScriptServices() {
  const secrets = await readLocalSecrets()
  return { asr: requireService(secrets, 'asr'), llm: requireService(secrets, 'llm'), prompts: secrets.prompts ?? {} }
}
type Services = Awaited<ReturnType<typeof openScriptServices>>

export async function speechToScript(
  source: { filePath: string; fileName: string },
  { asr, llm, prompts }: Services,
  { onProgress, onLog }: ScriptJob,
): Promise<Pipeline> {
  const { duration, hasAudio } = await probeMedia(source.filePath)
  onProgress({ phase: 'asr', percent: 40, label: '识别口播…' })
  const pieces = hasAudio ? await recognise(source.filePath, duration, asr, prompts.asr || ASR_PROMPT) : []
  const textSegments = toSentences(pieces)
  onProgress({ phase: 'segment', percent: 80, label: '整理分镜…' })
  const pipeline = {
    source: { ...source, durationSec: duration },
    fullText: textSegments.map(({ text }) => text).join(''),
    textSegments,
    semanticSegments: await toShots(textSegments, llm, prompts.segment || SEGMENT_PROMPT, onLog),
  }
  return { ...pipeline, resultFile: await keepResult(pipeline, onLog) }
}

/** Services take short sounds only, so the sound goes there in pieces. */
const recognise = (filePath: string, duration: number, asr: ModelService, prompt: string): Promise<SpokenPiece[]> =>
  inWorkFolder(async (folder) => {
    const sound = path.join(folder, 'sound.mp3')
    await extractAudioToMp3(filePath, sound)
    const pattern = path.join(folder.replaceAll('%', '%%'), 'piece-%04d.mp3')
    const cut = ['-f', 'segment', '-segment_time', String(PIECE_SECONDS), '-c', 'copy', pattern]
    await runFfmpegBuffered(['-y', '-v', 'error', '-i', sound, ...cut])
    const names = (await readdir(folder)).filter((name) => name.startsWith('piece-')).sort()
    return allInPool(names, PIECES_AT_ONCE, async (name, index, signal) => {
      const data = (await readFile(path.join(folder, name))).toString('base64')
      const speech = { type: 'input_audio', input_audio: { data, format: 'mp3' } } as const
      const content = [speech, { type: 'text', text: prompt } as const]
      const text = await completeChat(asr, [{ role: 'user', content }], signal)
      const startMs = index * PIECE_SECONDS * 1000
      return { text, startMs, endMs: Math.min(startMs + PIECE_SECONDS * 1000, Math.round(duration * 1000)) }
    })
  })

/** Empty when the model gives no usable answer; pages then show the sentences. */
async function toShots(
  sentences: SpeechSegment[],
  llm: ModelService,
  prompt: string,
  onLog: ScriptJob['onLog'],
): Promise<SpeechSegment[]> {
  if (!sentences.length) return []
  const lines = sentences.map(({ index, text }) => `${index}. ${text}`).join('\n')
  try {
    return groupSentences(
      sentences,
      jsonInAnswer(await completeChat(llm, [{ role: 'user', content: `${prompt}\n\n${lines}` }])),
    )
  } catch (failure) {
    onLog({ level: 'warn', text: `分镜整理失败，改用逐句文本：${reasonOf(failure)}` })
    return []
  }
}

async function keepResult(pipeline: Pipeline, onLog: ScriptJob['onLog']): Promise<string | undefined> {
  const { name } = path.parse(pipeline.source.fileName)
  const file = path.resolve('output', 'pipeline', safeFileName(name, 'video'), 'pipeline-result.json')
  try {
    await mkdir(path.dirname(file), { recursive: true })
    await writeFile(file, JSON.stringify(pipeline, null, 2))
    return file
  } catch (failure) {
    onLog({ level: 'warn', text: `解析结果未能写入文件：${reasonOf(failure)}` })
  }
}
