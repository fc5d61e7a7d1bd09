// Keys and addresses of the user's own model services. The file is never shipped, and nothing of it is ever logged.
import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { defaultError } from '../../../common/errors'
import { desktop } from '../../core/desktop'

const FILE = 'local-secrets.json'

export interface ModelService {
  baseUrl: string
  apiKey: string
  model: string
}
interface Secrets {
  llm?: Partial<ModelService>
  asr?: Partial<ModelService>
  prompts?: { asr?: string; segment?: string }
}

/** Read at every use, so that a change needs no restart. Without a file, a sample service answers if there is one. */
export async function readLocalSecrets(): Promise<Secrets> {
  const program = desktop().packaged ? process.execPath : process.argv[1]
  const folders = [...(program ? [path.dirname(program)] : []), process.cwd()]
  for (const folder of folders) {
    const text = await readFile(path.join(folder, FILE), 'utf8').catch(() => undefined)
    if (text === undefined) continue
    try {
      return JSON.parse(text) ?? {}
    } catch {
      // The parser's own message would quote the file.
      throw defaultError(`${FILE} 不是有效的 JSON`)
    }
  }
  const sampleService = process.env.QUORIX_SAMPLE_MODELS
  if (!sampleService) throw defaultError(`${FILE} 不存在（appPath/cwd 均未找到）`)
  // The service that comes with the program asks for no key, but the protocol wants one.
  const service = { baseUrl: sampleService, apiKey: 'none', model: 'sample' }
  return { llm: service, asr: service }
}

export function requireService(secrets: Secrets, section: 'llm' | 'asr'): ModelService {
  const { baseUrl = '', apiKey = '', model = '' } = secrets[section] ?? {}
  if (!baseUrl || !apiKey || !model) throw defaultError(`${FILE} 缺少 ${section} 配置（baseUrl/apiKey/model）`)
  return { baseUrl, apiKey, model }
}
