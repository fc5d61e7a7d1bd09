// What an updater needs of the machine that it runs on. Tests bring machines of their own.
import { homedir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { launchProgram } from '../../platform/system/run-program'
import { FEED_URL } from '../core/settings'
import { runFile } from './run-file'

export interface Machine {
  platform: NodeJS.Platform
  env: NodeJS.ProcessEnv
  home: string
  /** The application's own program, as it was started. */
  executable: string
  /** The folder with the update files of all systems. A build without one never looks for updates. */
  feedUrl: string
  run: typeof runFile
  /** Starts a program that outlives the application. */
  launch(program: string, args: string[]): Promise<void>
  pause(ms: number): Promise<unknown>
}

export const thisMachine: Machine = {
  platform: process.platform,
  env: process.env,
  home: homedir(),
  executable: process.execPath,
  feedUrl: FEED_URL,
  run: runFile,
  launch: launchProgram,
  pause: wait,
}

/** The user's folder for what programs can fetch again. */
export function appCacheDir({ platform, env, home }: Pick<Machine, 'platform' | 'env' | 'home'>): string {
  if (platform === 'win32') return env.LOCALAPPDATA || path.join(home, 'AppData/Local')
  if (platform === 'darwin') return path.join(home, 'Library/Caches')
  return env.XDG_CACHE_HOME || path.join(home, '.cache')
}
