// A model service on this machine that answers what the test wants, and the file that leads the application to it.
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { serveSite } from '../../../platform/testing/web-server'

export const TEST_KEY = 'sk-very-secret'

interface Question {
  model: string
  messages: { role: string; content: unknown }[]
}

export interface ModelService {
  questions: Question[]
  /** A number is answered as an HTTP status. */
  answer: (question: Question) => string | number
  close(): void
}

/** `folder` is the one in which the application starts. */
export async function openModelService(folder: string): Promise<ModelService> {
  const service = { questions: [] as Question[], answer: (_question: Question): string | number => '' }
  const { port, close } = await serveSite(async (request, response) => {
    let body = ''
    for await (const piece of request) body += piece
    const question: Question = JSON.parse(body)
    service.questions.push(question)
    const answer = request.url === '/v1/chat/completions' ? service.answer(question) : 404
    if (typeof answer === 'number')
      return void response.writeHead(answer).end(`refused ${request.headers.authorization}`)
    response.end(JSON.stringify({ choices: [{ message: { role: 'assistant', content: answer } }] }))
  })
  const account = { baseUrl: `http://127.0.0.1:${port}/v1/`, apiKey: TEST_KEY }
  const secrets = { llm: { ...account, model: 'writer' }, asr: { ...account, model: 'listener' } }
  writeFileSync(path.join(folder, 'local-secrets.json'), JSON.stringify(secrets))
  return Object.assign(service, { close })
}
