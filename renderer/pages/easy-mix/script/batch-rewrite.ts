import type { BatchRewrite, BatchRewriteOptions } from '../mounts'

const IDLE: BatchRewrite = {
  generating: false,
  starting: false,
  cells: { subscribe: () => () => {} },
  stopStream: () => {},
}

export const useBatchRewrite = (_options: BatchRewriteOptions): BatchRewrite => IDLE
