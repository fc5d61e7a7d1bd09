// A start that fails says why in one sentence, where the user started it and in the log. It says so in both languages:
// which one the window has is known only to the window.
import { mkdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { NoBrowserFound } from '../../platform/desktop'
import { flushAppLogQueue, openAppLogFolder, writeAppLog } from './app-log'
import { reasonOf } from './failures'

const PROBE_BYTES = 256 * 1024

/** What keeps anything from being written there; undefined when nothing does. */
async function folderProblem(folder: string): Promise<string | undefined> {
  const probe = path.join(folder, `.probe-${process.pid}`)
  try {
    await mkdir(folder, { recursive: true })
    await writeFile(probe, Buffer.alloc(PROBE_BYTES))
    return undefined
  } catch (failure) {
    const { code } = failure as NodeJS.ErrnoException
    return code === 'ENOSPC' || code === 'EDQUOT'
      ? `磁盘空间不足，无法写入数据文件夹 ${folder}，请清理磁盘后重试。
The disk is full: nothing can be written to the data folder ${folder}. Free some space and try again.`
      : `无法写入数据文件夹 ${folder}，请检查它的权限后重试。
Nothing can be written to the data folder ${folder}. Check its permissions and try again.`
  } finally {
    await rm(probe, { force: true }).catch(() => undefined)
  }
}

export async function explainFailedStart(failure: unknown, dataFolder: string): Promise<string> {
  if (failure instanceof NoBrowserFound)
    return `没有找到可用的浏览器，请安装 Microsoft Edge、Google Chrome 或 Chromium 后重试。
No browser was found. Install Microsoft Edge, Google Chrome or Chromium and try again.`
  const reason = reasonOf(failure)
  return (await folderProblem(dataFolder)) ?? `Nimbrel无法启动：${reason}\nNimbrel could not start: ${reason}`
}

export async function reportFailedStart(failure: unknown, dataFolder: string): Promise<void> {
  const message = await explainFailedStart(failure, dataFolder)
  console.error(message)
  writeAppLog({ kind: 'error', message, stack: failure instanceof Error ? failure.stack : undefined })
  await openAppLogFolder()
  await flushAppLogQueue()
}
