import { spawnSync } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

test('a data folder that nothing can be written to is named, in both languages and in the log', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-e2e-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  writeFileSync(path.join(folder, 'file'), '')
  const dataFolder = path.join(folder, 'file/data')
  const { status, stderr } = spawnSync(process.execPath, [path.resolve('dist/node/main.js')], {
    cwd: folder,
    encoding: 'utf8',
    env: { ...process.env, QUORIX_DATA_DIR: dataFolder, QUORIX_HEADLESS: '1' },
  })
  const sentences = [
    `无法写入数据文件夹 ${dataFolder}，请检查它的权限后重试。`,
    `Nothing can be written to the data folder ${dataFolder}. Check its permissions and try again.`,
  ]
  expect(status).toBe(1)
  expect(stderr.split('\n').filter((line) => line && !line.startsWith('[main]'))).toEqual(sentences)
  const logs = path.join(folder, 'logs')
  expect(readFileSync(path.join(logs, readdirSync(logs)[0] ?? ''), 'utf8')).toContain(sentences[0])
})
