// Only the FFmpeg that comes with the application is started: a system copy may lack filters that films need.
import { spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { ffmpegFolder } from '../../common/ffmpeg-folder.mjs'
import { resourceFolders } from '../core/resource-folders'

export type FfmpegProgram = 'ffmpeg' | 'ffprobe'

/** The machine whose rules hold; tests name others. */
export interface Host {
  platform: string
  arch: string
  env: Record<string, string | undefined>
}

const OVERRIDES = { ffmpeg: 'QUORIX_FFMPEG_PATH', ffprobe: 'QUORIX_FFPROBE_PATH' } as const
export const REINSTALL_HINT = '请执行 node scripts/setup.mjs，或重新安装客户端。'

const SMALLEST_PROGRAM = 4096
const SMALLEST_UNKNOWN_PROGRAM = 1024 * 1024
/** Stands where a checkout has not fetched a large file yet. */
const LFS_POINTER = 'version https://git-lfs'
const PROGRAM_MAGICS = ['7f454c46', '4d5a', 'feedfacf', 'cffaedfe', 'feedface', 'cefaedfe', 'cafebabe', 'bebafeca']

const pathsOf = (host: Host) => (host.platform === 'win32' ? path.win32 : path.posix)

export const ffmpegPlatformFolder = (host: Host = process): string => ffmpegFolder(host)

function forbiddenPrefixes({ platform, env }: Host): string[] {
  if (platform !== 'win32')
    return ['/opt/homebrew', '/usr/local/bin', '/usr/local/Cellar', '/usr/bin', '/bin', '/opt/local']
  return [
    'C:\\ffmpeg',
    'C:\\Program Files\\ffmpeg',
    'C:\\Program Files (x86)\\ffmpeg',
    'C:\\ProgramData\\chocolatey',
    path.win32.join(env.LOCALAPPDATA ?? 'C:\\Users\\Public', 'Microsoft', 'WinGet'),
    path.win32.join(env.USERPROFILE ?? 'C:\\Users\\Public', 'scoop'),
  ].map((prefix) => prefix.toLowerCase())
}

export function isForbiddenSystemPath(filePath: string, host: Host = process): boolean {
  const resolved = pathsOf(host).resolve(filePath)
  const compared = host.platform === 'win32' ? resolved.toLowerCase() : resolved
  return forbiddenPrefixes(host).some((prefix) => compared.startsWith(prefix))
}

/** Whether a path that the user names lies in an FFmpeg folder of this application. */
export function isProjectBundledPath(filePath: string, host: Host = process): boolean {
  const { resolve, join } = pathsOf(host)
  const resolved = resolve(filePath)
  const compared = host.platform === 'win32' ? resolved.toLowerCase() : resolved
  return compared.includes(join('ffmpeg', ffmpegPlatformFolder(host)))
}

/** Whether the file looks like a program; placeholders and broken downloads do not. */
export function isSpawnableBinary(filePath: string): boolean {
  let file: number | undefined
  try {
    file = fs.openSync(filePath, 'r')
    const stat = fs.fstatSync(file)
    if (!stat.isFile() || stat.size < SMALLEST_PROGRAM) return false
    const head = Buffer.alloc(64)
    fs.readSync(file, head)
    if (head.toString().startsWith(LFS_POINTER)) return false
    return (
      PROGRAM_MAGICS.some((magic) => head.toString('hex').startsWith(magic)) || stat.size > SMALLEST_UNKNOWN_PROGRAM
    )
  } catch {
    return false
  } finally {
    if (file !== undefined) fs.closeSync(file)
  }
}

function assertAllowedExecutable(filePath: string, program: FfmpegProgram): void {
  if (isForbiddenSystemPath(filePath))
    throw new Error(
      `禁止使用本机 ${program}（${filePath}）。请使用项目内 resources/ffmpeg/${ffmpegPlatformFolder()}/ 二进制。`,
    )
}

function ensureExecutable(filePath: string): void {
  if (process.platform === 'win32') return
  try {
    if ((fs.statSync(filePath).mode & 0o111) === 0) fs.chmodSync(filePath, 0o755)
  } catch {
    // The start that follows fails with a text of its own.
  }
  // macOS blocks programs that came in a downloaded archive as long as they carry this mark.
  if (process.platform === 'darwin') spawnSync('xattr', ['-d', 'com.apple.quarantine', filePath], { stdio: 'ignore' })
}

function resolveConfiguredBinary(program: FfmpegProgram): string | undefined {
  const key = OVERRIDES[program]
  const configured = process.env[key]?.trim()
  if (!configured) return
  const filePath = path.resolve(configured)
  if (!isSpawnableBinary(filePath)) throw new Error(`${key} 指向的文件不可用（不存在、过小或未下载完整）：${filePath}`)
  assertAllowedExecutable(filePath, program)
  if (!isProjectBundledPath(filePath)) {
    const folder = `ffmpeg/${ffmpegPlatformFolder()}`
    throw new Error(
      `${key} 必须指向项目内 ffmpeg 资源（含 resources/${folder} 或打包后的 ${folder}），当前：${filePath}`,
    )
  }
  return filePath
}

function resolveBundledBinary(program: FfmpegProgram): string {
  const name = process.platform === 'win32' ? `${program}.exe` : program
  const candidates = resourceFolders().map((folder) => path.join(folder, 'ffmpeg', ffmpegPlatformFolder(), name))
  const found = candidates.find(isSpawnableBinary)
  if (!found)
    throw new Error(
      `项目内 ${program} 资源缺失或不可执行：${candidates[0]}。${REINSTALL_HINT}禁止使用本机 PATH/Homebrew 中的 ffmpeg。`,
    )
  assertAllowedExecutable(found, program)
  return found
}

const loggedResolved = new Set<FfmpegProgram>()

/** Looked up anew for every start, so that a copy that came or went meanwhile is noticed. */
function resolveBinary(program: FfmpegProgram): string {
  const filePath = resolveConfiguredBinary(program) ?? resolveBundledBinary(program)
  ensureExecutable(filePath)
  if (!loggedResolved.has(program)) console.info(`[ffmpeg-path] using bundled ${program}: ${filePath}`)
  loggedResolved.add(program)
  return filePath
}

export const resolveFfmpegExecutable = (): string => resolveBinary('ffmpeg')
export const resolveFfprobeExecutable = (): string => resolveBinary('ffprobe')
