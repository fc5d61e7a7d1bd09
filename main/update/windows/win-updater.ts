/*
 * Holds the state of a Windows update between the calls of the page and the events of the
 * installer client. A check asks the client, which downloads a differing version in the
 * background; its `downloaded` event makes the package ready, and from then on `install` can run
 * it. A `failed` event may clear the cache and plan a recheck, and is sent to the page. Polls,
 * rechecks and calls of the page go through `check`, which shares one running request. `register`
 * has to come first, since it connects the events.
 */
import { existsSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { objects } from '../../../bridge/objects'
import { clamp } from '../../../common/numbers'
import type { UpdateCheckResult, UpdateInstallResult } from '../../../common/records/core'
import type { Send } from '../../core/channels'
import { desktop } from '../../core/desktop'
import { reasonOf } from '../../core/failures'
import { type Machine, thisMachine } from '../machine'
import { DEVELOPMENT_REFUSAL, noUpdateResult, type PlatformUpdater } from '../platform-updater'
import { formatError, log, warn } from '../update-log'
import { fallbackNotes, fetchUpdateNotes } from '../update-notes'
import { isNewerVersion } from '../version-order'
import { updaterCacheDir } from './cache-folder'
import { isCacheCorruptionError, isRetryableUpdateError } from './failure-kinds'
import { InstallerClient } from './installer-client'

const FIRST_POLL_MS = 2000
const POLL_MS = 60_000
const FIRST_RECHECK_MS = 3000
const LAST_RECHECK_MS = 60_000
const RECHECK_AFTER_INSTALL_MS = 1000
const PAUSE_BEFORE_RETRY_MS = 300

/** Lets the client fetch installers in the background, and runs them when the user agrees. */
export class WinUpdater implements PlatformUpdater {
  #send: Send | undefined
  #isWired = false
  /** Version of the downloaded package. */
  #ready = ''
  #notes = fallbackNotes()
  /** The last version that the client told of. */
  #found = ''
  /**
   * True from `available` until the download ends or fails, or a retry gives it up.
   */
  #isDownloading = false
  #checking: Promise<UpdateCheckResult> | undefined
  #recheck: NodeJS.Timeout | undefined
  #recheckAfterMs = FIRST_RECHECK_MS
  #polls: NodeJS.Timeout[] = []

  constructor(
    private readonly machine: Machine = thisMachine,
    private readonly client = new InstallerClient(machine),
  ) {}

  register(send: Send): void {
    this.#send = send
    // A later call replaces the sender but adds no second set of listeners, which would handle
    // each event twice.
    if (!this.#isActive || this.#isWired) return
    this.#isWired = true
    this.#wire()
  }

  async check(): Promise<UpdateCheckResult> {
    if (!this.#isActive) return noUpdateResult(desktop().version, 'nsis')
    // While a package is ready the feed is not asked. The page gets the ready message again, so
    // one that missed the first still learns of it.
    if (this.#ready) {
      this.#announce()
      return this.#result(true, this.#ready)
    }
    // The check has answered but its package is still on the way. Asking the client again would
    // abort that download and start it over.
    if (!this.#checking && this.#isDownloading) return this.#result(true, this.#found)
    // Callers that come meanwhile share this promise. It is dropped after a failure too, so the
    // next check asks anew.
    this.#checking ??= this.#askClient().finally(() => {
      this.#checking = undefined
    })
    return this.#checking
  }

  async install(): Promise<UpdateInstallResult> {
    if (!desktop().packaged) return DEVELOPMENT_REFUSAL
    if (!this.#ready) return { ok: false, error: '更新包还在下载，请稍候再点「立即更新」', retryable: true }
    try {
      await this.client.quitAndInstall()
      return { ok: true, mode: 'nsis', quitting: true }
    } catch (failure) {
      const text = formatError(failure)
      warn('win quit and install failed:', text)
      // With the cache cleared, nothing counts as ready and the recheck asks the feed again. After
      // other failures the package stays ready, and the recheck announces it once more.
      if (isCacheCorruptionError(text)) await this.#clearCache('install-failed')
      this.#scheduleRecheck(RECHECK_AFTER_INSTALL_MS)
      const error = reasonOf(failure)
      this.#send?.(objects.appUpdate.onError, { message: error, retryable: true })
      return { ok: false, error, retryable: true }
    }
  }

  async retry(): Promise<UpdateCheckResult> {
    if (!this.#isActive) return noUpdateResult(desktop().version, 'nsis')
    await this.#clearCache('manual-retry')
    // Without this, `check` would answer for the old download and not ask the client, whose new
    // fetch aborts the old one.
    this.#isDownloading = false
    this.#recheckAfterMs = FIRST_RECHECK_MS
    clearTimeout(this.#recheck)
    // `#scheduleRecheck` plans nothing while this is set, so clearing the timer alone would block
    // later rechecks.
    this.#recheck = undefined
    await this.machine.pause(PAUSE_BEFORE_RETRY_MS)
    return this.check()
  }

  startPolling(): void {
    if (!this.#isActive || this.#polls.length) return
    const poll = () => {
      if (this.#isDownloading || this.#checking) return
      this.check().catch((failure) => warn('win poll failed:', formatError(failure)))
    }
    // Both timers start now, so the polls come after 2, 60 and 120 seconds, not a minute after the
    // first.
    this.#polls = [setTimeout(poll, FIRST_POLL_MS), setInterval(poll, POLL_MS)]
  }

  stop(): void {
    this.#send = undefined
    this.client.removeAllListeners()
    // `clearTimeout` also ends the interval, and accepts undefined when no recheck is planned.
    for (const timer of [...this.#polls, this.#recheck]) clearTimeout(timer)
  }

  get #isActive(): boolean {
    return desktop().packaged && this.machine.feedUrl !== ''
  }

  #wire(): void {
    this.client.on('checking', () => log('win checking for update…'))
    this.client.on('available', (version) => {
      // The client emits this before its `check` resolves, so the flag is already set when the
      // answer reaches the page.
      this.#isDownloading = true
      this.#found = version.trim() || this.#found
      log('win update available (downloading in background):', version)
    })
    this.client.on('none', () => {
      this.#isDownloading = false
      this.#recheckAfterMs = FIRST_RECHECK_MS
      log('win no update, local=', desktop().version)
    })
    this.client.on('progress', ({ percent, transferred, total }) =>
      this.#send?.(objects.appUpdate.onProgress, { percent: clamp(percent, 0, 100), transferred, total }),
    )
    this.client.on('downloaded', (version) => {
      this.#isDownloading = false
      this.#recheckAfterMs = FIRST_RECHECK_MS
      void this.#takePackage((version || this.#found).trim())
    })
    this.client.on('failed', (failure) => void this.#takeFailure(failure))
  }

  async #askClient(): Promise<UpdateCheckResult> {
    try {
      const found = await this.client.check()
      this.#found = found.version.trim() || this.#found
      // A package found in the cache can become ready while the client's answer is still being
      // handled.
      if (this.#ready) {
        this.#announce()
        return this.#result(true, this.#ready)
      }
      return this.#result(found.isAvailable || isNewerVersion(this.#found, desktop().version), this.#found)
    } catch (failure) {
      if (!this.#isDownloading && !this.#ready) throw failure
      return this.#result(true, this.#found)
    }
  }

  #result(updateAvailable: boolean, remoteVersion: string): UpdateCheckResult {
    const localVersion = desktop().version
    return {
      updateAvailable,
      ready: this.#ready !== '',
      localVersion,
      remoteVersion: remoteVersion || localVersion,
      content: this.#notes,
      mode: 'nsis',
      canAutoInstall: true,
    }
  }

  async #takePackage(version: string): Promise<void> {
    if (!version) return
    if (version !== this.#ready) {
      // Set before the notes are awaited, so installing is possible while they load. The same
      // version coming again keeps its notes and is just announced.
      this.#ready = version
      this.#notes = await fetchUpdateNotes()
      log('win downloaded, ready:', version)
    }
    this.#announce()
  }

  #announce(): void {
    // The cache may have been cleared while the notes were loading; then there is nothing left to
    // announce.
    if (!this.#ready) return
    this.#send?.(objects.appUpdate.onReady, {
      version: this.#ready,
      localVersion: desktop().version,
      content: this.#notes,
      mode: 'nsis',
      canAutoInstall: true,
    })
  }

  async #takeFailure(failure: unknown): Promise<void> {
    // The text includes the causes, so a wrapped network error is still recognized. The page gets
    // the shorter `reasonOf`.
    const text = formatError(failure)
    const retryable = isRetryableUpdateError(text)
    this.#isDownloading = false
    warn('win updater error:', text)
    if (isCacheCorruptionError(text)) await this.#clearCache('cache-corruption')
    if (retryable) {
      this.#scheduleRecheck(this.#recheckAfterMs)
      // Gives 3, 6, 12, 24, 48 and then 60 seconds until a download succeeds, nothing new is found
      // or the user retries. It grows even when an earlier recheck is still planned and this delay
      // goes unused.
      this.#recheckAfterMs = Math.min(this.#recheckAfterMs * 2, LAST_RECHECK_MS)
    }
    this.#send?.(objects.appUpdate.onError, { message: reasonOf(failure), retryable })
  }

  /** One at a time: what is planned already comes soon enough. */
  #scheduleRecheck(delayMs: number): void {
    this.#recheck ??= setTimeout(() => {
      // Freed before the check runs, so that its failure can plan the next one.
      this.#recheck = undefined
      this.check().catch((failure) => warn('recheck failed:', formatError(failure)))
    }, delayMs)
  }

  async #clearCache(reason: string): Promise<void> {
    // The state is reset before the files go, so no call can offer a package that is being
    // deleted.
    this.#ready = ''
    this.#found = ''
    this.#notes = fallbackNotes()
    const folder = updaterCacheDir(this.machine)
    try {
      if (!existsSync(folder)) return
      await rm(folder, { recursive: true })
      warn(`cleared updater cache (${reason}):`, folder)
    } catch (failure) {
      // A folder that cannot be removed is just logged, and the callers go on. A package left in
      // it is used again only if its digest is right.
      warn('clear updater cache failed:', formatError(failure))
    }
  }
}
