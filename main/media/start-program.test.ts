import { spawn } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { transformWithOxc } from 'vite'
import { expect, test } from 'vitest'
import { runProgram, startProgram } from './start-program'

const node = (script: string) => runProgram(process.execPath, ['-e', script])

test('what programs say and how they end comes back, of several at once too', async () => {
  const ended = await Promise.all([
    node('console.log("好"); console.error("坏"); process.exitCode = 3'),
    node('process.stdout.write("长".repeat(100_000))'),
  ])
  expect(ended[0]).toEqual({ code: 3, stdout: '好\n', stderr: '坏\n' })
  expect(ended[1]).toEqual({ code: 0, stdout: '长'.repeat(100_000), stderr: '' })
})

test('a program that is missing, or is ended from here', async () => {
  await expect(runProgram('/不存在', [])).rejects.toMatchObject({ code: 'ENOENT' })
  const endless = startProgram(process.execPath, ['-e', 'setInterval(() => undefined, 1000)'])
  endless.kill()
  expect(await endless.ended).toBeNull()
})

test('programs end with the process that wanted their work, however it ends', async () => {
  const { code } = await transformWithOxc(await readFile(`${import.meta.dirname}/start-program.ts`, 'utf8'), 'a.ts')
  const endless = 'console.log(process.pid); setInterval(() => undefined, 1000)'
  const start = `startProgram(process.execPath, ['-e', ${JSON.stringify(endless)}], { onStdout: console.log })`
  const owner = spawn(process.execPath, ['--input-type=module', '-e', `${code}\n${start}`])
  const worker = Number(await new Promise((told) => owner.stdout.once('data', told)))
  expect(process.kill(worker, 0)).toBe(true)
  owner.kill('SIGKILL')
  await expect.poll(() => isRunning(worker)).toBe(false)
})

function isRunning(id: number): boolean {
  try {
    return process.kill(id, 0)
  } catch {
    return false
  }
}
