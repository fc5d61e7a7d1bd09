import { EventEmitter } from 'node:events'
import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { UpdateProgressPayload } from '../../../common/records/core'
import { desktop } from '../../core/desktop'
import { pickFile, resolveArtifactUrl } from '../artifacts'
import type { Feed } from '../feed'
import type { Machine } from '../machine'
import { ProgressPush } from '../progress-push'
import { readFeed } from '../read-feed'
import { type Download, downloadVerified, verify } from '../verified-download'
import { updaterCacheDir } from './cache-folder'
import { startInstaller } from './start-installer'

interface ClientEvents {
  checking: []
  available: [version: string]
  none: []
  progress: [UpdateProgressPayload]
  downloaded: [version: string]
  failed: [failure: unknown]
}

export interface FoundVersion {
  version: string
  isAvailable: boolean
}

type Package = Pick<Download, 'url' | 'destination' | 'sha512' | 'size'> & { version: string }

/**
 * Finds installers in the feed and fetches them by itself, whole. Any version but the running one counts, also an older
 * one: that is how a bad version is taken back.
 */
export class InstallerClient extends EventEmitter<ClientEvents> {
  #package: Package | undefined
  #download = new AbortController()

  constructor(private readonly machine: Machine) {
    super()
  }

  async check(): Promise<FoundVersion> {
    this.emit('checking')
    try {
      const feed = await readFeed('latest.yml', this.machine)
      const { version } = feed
      const isAvailable = version !== desktop().version
      if (isAvailable) this.#fetch(this.#packageOf(feed))
      else this.emit('none')
      return { version, isAvailable }
    } catch (failure) {
      this.emit('failed', failure)
      throw failure
    }
  }

  /** The package is looked at once more: it has lain in a folder that every program of the user can write to. */
  async quitAndInstall(): Promise<void> {
    if (!this.#package) throw defaultError('更新尚未就绪，请先检查更新')
    await verify(this.#package.destination, this.#package)
    await startInstaller(this.#package.destination, this.machine)
    desktop().quit()
  }

  #packageOf(feed: Feed): Package {
    const { version } = feed
    const file = pickFile(feed, 'exe')
    if (!file?.sha512) throw defaultError('latest.yml 没有带校验值的安装包')
    return {
      ...file,
      version,
      url: resolveArtifactUrl(this.machine.feedUrl, version, file.url),
      destination: path.join(updaterCacheDir(this.machine), 'Nimbrel-setup.exe'),
    }
  }

  #fetch(found: Package): void {
    // A download still under way belongs to a check that nobody waits for any more.
    this.#download.abort()
    this.#download = new AbortController()
    const { signal } = this.#download
    this.emit('available', found.version)
    const progress = new ProgressPush((state) => this.emit('progress', state))
    downloadVerified({ ...found, signal, onProgress: progress.report }, this.machine).then(
      () => {
        this.#package = found
        this.emit('downloaded', found.version)
      },
      (failure) => {
        if (!signal.aborted) this.emit('failed', failure)
      },
    )
  }
}
