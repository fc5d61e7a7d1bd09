import type { Bridge } from '../../../bridge/objects'
import type { RendererErrorReport } from '../../../common/records/core'

export function reportOfError({ message, error, filename, lineno, colno }: ErrorEvent): RendererErrorReport {
  const stack = error instanceof Error ? error.stack : undefined
  return { message: message || 'window.error', stack, source: filename, line: lineno, col: colno }
}

export function reportOfRejection({ reason }: PromiseRejectionEvent): RendererErrorReport {
  if (reason instanceof Error) return { message: reason.message || 'unhandledrejection', stack: reason.stack }
  return { message: typeof reason === 'string' ? reason : 'unhandledrejection' }
}

/** Sends what went wrong on the page to the application's log. */
export function forwardPageErrors(): void {
  const send = (report: RendererErrorReport) => {
    const { appLog }: Partial<Bridge> = window
    appLog?.reportError?.(report)
  }
  window.addEventListener('error', (event) => send(reportOfError(event)))
  window.addEventListener('unhandledrejection', (event) => send(reportOfRejection(event)))
}
