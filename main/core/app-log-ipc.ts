import { objects } from '../../bridge/objects'
import type { RendererErrorReport } from '../../common/records/core'
import { openAppLogFolder, writeAppLog } from './app-log'
import { handle, listen } from './channels'
import { desktop } from './desktop'

export function registerAppLogIpc(): void {
  handle(objects.appLog.openDir, async () => {
    try {
      await desktop().openPath(await openAppLogFolder())
      return { ok: true }
    } catch (failure) {
      return { ok: false, error: failure instanceof Error ? failure.message : String(failure) }
    }
  })
  listen(objects.appLog.reportError, (_page, report) => writeRendererError(report))
}

function writeRendererError(report: unknown): void {
  const { message, stack, source, line, col } = (report ?? {}) as Partial<Record<keyof RendererErrorReport, unknown>>
  const text = (value: unknown, length: number) => (typeof value === 'string' ? value.slice(0, length) : undefined)
  const number = (value: unknown) => (typeof value === 'number' ? value : undefined)
  writeAppLog({
    kind: 'renderer-error',
    message: text(message, 500) ?? 'renderer error',
    stack: text(stack, 2000),
    source: text(source, 300),
    line: number(line),
    col: number(col),
  })
}
