/*
 * Looks for a newer version in the feed and installs it, either by swapping the bundle or by
 * opening a disk image. A check stores what it finds, and an installation works from that alone,
 * so it is refused until a check has succeeded. After the download, the swap is left to a script
 * that waits for this process to end, which is why a successful installation plans a quit. Ready
 * updates, progress and failed installations also go to the page through the function given to
 * register.
 */
import path from 'node:path'
import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import type { UpdateCheckResult, UpdateInstallResult } from '../../../common/records/core'
import type { Send } from '../../core/channels'
import { desktop } from '../../core/desktop'
import { reasonOf } from '../../core/failures'
import { pickFile, resolveArtifactUrl } from '../artifacts'
import type { FeedFile } from '../feed'
import { appCacheDir, type Machine, thisMachine } from '../machine'
import { DEVELOPMENT_REFUSAL, noUpdateResult, type PlatformUpdater } from '../platform-updater'
import { ProgressPush } from '../progress-push'
import { readFeed } from '../read-feed'
import { formatError, log, warn } from '../update-log'
import { fetchUpdateNotes } from '../update-notes'
import { downloadVerified } from '../verified-download'
import { isNewerVersion } from '../version-order'
import { resolveWritableBundlePath } from './bundle'
import { extractAndStartSwap } from './start-swap'

const FIRST_POLL_MS = 1500
const POLL_MS = 60_000
/** The answer still has to reach the page. */
const QUIT_AFTER_MS = { zip: 300, dmg: 400 }
const BUSY = '正在下载/安装更新，请稍候'

interface KnownUpdate {
  version: string
  notes: string[]
  /** Taken only with a digest: nobody looks at what it holds before it runs. */
  zip: FeedFile | undefined
  /** Opened for the user, who puts the application in its place. */
  dmg: FeedFile | undefined
}

/**
 * Counts on one of the two being there; #lookForUpdate throws before it stores an update with
 * neither.
 */
const modeOf = ({ zip }: KnownUpdate) => (zip ? 'zip' : 'dmg')

/** Replaces the application's bundle, or opens a disk image where that can't be done. */
export class MacUpdater implements PlatformUpdater {
  #send: Send | undefined
  /**
   * While this is set, check answers from it without reading the feed. Only retry clears it.
   */
  #known: KnownUpdate | undefined
  #checking: Promise<UpdateCheckResult> | undefined
  /** Until the installation fails; a successful one ends the process. */
  #isInstalling = false
  /**
   * Holds the planned quit as well as the polls, so stop calls off both. The list is not emptied,
   * so polling doesn't begin again on a stopped updater.
   */
  #timers: NodeJS.Timeout[] = []
  /**
   * Looks up #send at each report, so progress before register or after stop goes nowhere.
   */
  #progress = new ProgressPush((progress) => this.#send?.(objects.appUpdate.onProgress, progress))

  constructor(private readonly machine: Machine = thisMachine) {}

  register(send: Send): void {
    this.#send = send
  }

  async check(): Promise<UpdateCheckResult> {
    if (!desktop().packaged || !this.machine.feedUrl) return noUpdateResult(desktop().version, 'zip')
    if (this.#known) return this.#announce(this.#known)
    // Calls at the same time share one reading of the feed. It is cleared after a failure too, so
    // the next check tries again.
    this.#checking ??= this.#lookForUpdate().finally(() => {
      this.#checking = undefined
    })
    return this.#checking
  }

  async retry(): Promise<UpdateCheckResult> {
    // Rejects, whereas install answers the same state with a result.
    if (this.#isInstalling) throw defaultError(BUSY)
    this.#known = undefined
    this.#progress.reset()
    return this.check()
  }

  startPolling(): void {
    if (this.#timers.length) return
    const poll = () => {
      // Stays quiet during an installation, so that the page isn't told again that an update is
      // ready. The catch keeps a failed poll from becoming an unhandled rejection.
      if (!this.#isInstalling) this.check().catch((failure) => warn('mac poll failed:', formatError(failure)))
    }
    this.#timers.push(setTimeout(poll, FIRST_POLL_MS), setInterval(poll, POLL_MS))
  }

  stop(): void {
    this.#send = undefined
    for (const timer of this.#timers) clearTimeout(timer)
  }

  async install({ fallback }: { fallback: boolean }): Promise<UpdateInstallResult> {
    if (!desktop().packaged) return DEVELOPMENT_REFUSAL
    const known = this.#known
    if (!known) return { ok: false, error: '更新尚未就绪，请先检查更新', retryable: true }
    if (this.#isInstalling) return { ok: false, error: BUSY, retryable: true }
    // The fallback takes the disk image even when there is a zip. Without it a feed that has only
    // an image gives dmg as well, so the refusal below is met only by a fallback without an image.
    const mode = fallback ? 'dmg' : modeOf(known)
    const file = known[mode]
    if (!file) return { ok: false, error: '没有可用的 dmg 安装包', retryable: false }
    // Nothing is awaited between the test above and this line, so two calls can't both get
    // through.
    this.#isInstalling = true
    try {
      await (mode === 'zip' ? this.#swapBundle(known.version, file) : this.#openDiskImage(known.version, file))
      this.#timers.push(setTimeout(() => desktop().quit(), QUIT_AFTER_MS[mode]))
      return { ok: true, mode, quitting: true }
    } catch (failure) {
      this.#isInstalling = false
      warn(`mac ${mode} install failed:`, formatError(failure))
      const error = reasonOf(failure)
      this.#send?.(objects.appUpdate.onError, { message: error, retryable: true })
      // Spreading false adds nothing, so only a failed swap says whether the disk image is left to
      // try.
      return { ok: false, error, retryable: true, ...(mode === 'zip' && { fallbackAvailable: !!known.dmg }) }
    }
  }

  async #lookForUpdate(): Promise<UpdateCheckResult> {
    const { version } = desktop()
    const feed = await readFeed('latest-mac.yml', this.machine)
    log('mac feed', feed.version, `files=${feed.files.map(({ url }) => url).join(', ')}`)
    // An equal version counts as no update too.
    if (!isNewerVersion(feed.version, version)) {
      log('mac no update:', version, '>=', feed.version)
      return noUpdateResult(version, 'zip')
    }
    const zip = pickFile(feed, 'zip')
    const known = { version: feed.version, zip: zip?.sha512 ? zip : undefined, dmg: pickFile(feed, 'dmg') }
    if (!known.zip && !known.dmg) throw defaultError('latest-mac.yml 没有可用的 zip/dmg')
    // Stored only when the notes have come; until then install answers that no update is ready.
    this.#known = { ...known, notes: await fetchUpdateNotes() }
    log(
      'mac ready',
      known.version,
      `mode=${modeOf(this.#known)}`,
      `zip=${known.zip?.url ?? '-'}`,
      `dmg=${known.dmg?.url ?? '-'}`,
    )
    return this.#announce(this.#known)
  }

  #announce(known: KnownUpdate): UpdateCheckResult {
    const mode = modeOf(known)
    const common = {
      localVersion: desktop().version,
      content: known.notes,
      mode,
      canAutoInstall: mode === 'zip',
    } as const
    this.#send?.(objects.appUpdate.onReady, { ...common, version: known.version })
    return { ...common, updateAvailable: true, ready: true, remoteVersion: known.version }
  }

  async #swapBundle(version: string, file: FeedFile): Promise<void> {
    const cache = path.join(appCacheDir(this.machine), 'Quorix-mac-updater')
    const zip = await this.#download(version, file, path.join(cache, `mac-${version}.zip`))
    // Looked at after the download: the archive then waits for the next try.
    const app = await resolveWritableBundlePath(this.machine.executable)
    if (!app) throw defaultError('当前应用不在可写的 .app 目录（可能从 DMG 运行），请改用安装包')
    const swapLog = await extractAndStartSwap({ zip, app, version, cache }, this.machine)
    log('mac update ready to swap, quitting:', swapLog)
  }

  async #openDiskImage(version: string, file: FeedFile): Promise<void> {
    // A slash in the version would lead to another folder; parseFeed returns no feed for such a
    // version.
    const image = path.join(desktop().folders.downloads, `Nimbrel-${version}.dmg`)
    await desktop().openPath(await this.#download(version, file, image))
  }

  #download(version: string, file: FeedFile, destination: string): Promise<string> {
    const url = resolveArtifactUrl(this.machine.feedUrl, version, file.url)
    // The resolved address has to come after the spread, or the feed's own url would replace it.
    // The digest and size come along from the file.
    return downloadVerified({ ...file, url, destination, onProgress: this.#progress.report }, this.machine)
  }
}
