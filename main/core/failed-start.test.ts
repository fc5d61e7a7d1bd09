import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { NoBrowserFound } from '../../platform/desktop'
import { explainFailedStart } from './failed-start'

test('a start that fails says what is in its way', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-start-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = path.join(folder, 'file')
  writeFileSync(file, '')
  expect(await explainFailedStart(new NoBrowserFound(), folder)).toMatch(/^没有找到可用的浏览器/)
  expect(await explainFailedStart(new Error('x'), path.join(file, 'data'))).toContain(path.join(file, 'data'))
  expect(await explainFailedStart(new Error('端口被占用'), folder)).toBe(
    'Nimbrel无法启动：端口被占用\nNimbrel could not start: 端口被占用',
  )
})
