import type { CloudUploadType } from '../../common/records/cloud'
import { missing } from '../base/refusal'
import type { DriveEntry, State } from '../base/state'
import { contentRoot, projectsOf, SHARED_PROJECT } from './projects'

/** One enterprise's drive as it stands when a call begins; after a change it is looked at anew. */
export class Drive {
  readonly enterpriseId: number
  readonly catalogId: number
  readonly #state: State
  readonly #entries = new Map<number, DriveEntry>()
  readonly #children = new Map<number, DriveEntry[]>()

  constructor(state: State, enterpriseId: number) {
    this.#state = state
    this.enterpriseId = enterpriseId
    this.catalogId = state.enterprises.get(enterpriseId)?.sharedCatalogId ?? 0
    for (const entry of state.drive.where((entry) => entry.enterpriseId === enterpriseId)) {
      this.#entries.set(entry.id, entry)
      const siblings = this.#children.get(entry.parentId)
      if (siblings) siblings.push(entry)
      else this.#children.set(entry.parentId, [entry])
    }
  }

  all(): DriveEntry[] {
    return [...this.#entries.values()]
  }
  /** Everything that is neither deleted nor in a deleted folder. */
  live(): DriveEntry[] {
    return this.content(0).flatMap((entry) => this.subtree(entry))
  }
  find(id: number): DriveEntry | undefined {
    return this.#entries.get(id)
  }
  findLive(id: number): DriveEntry | undefined {
    const entry = this.find(id)
    return entry && !this.inBin(entry) ? entry : undefined
  }
  inBin(entry: DriveEntry): boolean {
    return this.lineOf(entry).some((member) => member.deleted)
  }
  /** The entry and the folders it lies in, the innermost first. */
  lineOf(entry: DriveEntry): DriveEntry[] {
    const line: DriveEntry[] = []
    for (let member: DriveEntry | undefined = entry; member; member = this.find(member.parentId)) line.push(member)
    return line
  }
  /** Levels of folders from the entry down to the deepest one. */
  height(entry: DriveEntry): number {
    if (!entry.folder) return 0
    return 1 + Math.max(0, ...this.folders(entry.id).map((child) => this.height(child)))
  }

  /** What lies in a folder, without what was deleted from it. */
  content(folderId: number): DriveEntry[] {
    return (this.#children.get(folderId) ?? []).filter((entry) => !entry.deleted)
  }
  folders(folderId: number): DriveEntry[] {
    return this.content(folderId)
      .filter((entry) => entry.folder)
      .sort((a, b) => a.position - b.position)
  }
  /** The entry and everything below it. */
  subtree(entry: DriveEntry): DriveEntry[] {
    return [entry, ...this.content(entry.id).flatMap((child) => this.subtree(child))]
  }

  /**
   * The folder that a call means. A project stands for its content root of the space, since nothing may lie in the
   * project itself.
   */
  folder(id: number, uploadType: CloudUploadType): DriveEntry {
    const entry = this.findLive(id)
    if (!entry) throw missing('文件夹不存在')
    if (!entry.folder) throw missing('目标不是文件夹')
    return entry.folderRole === 1 ? contentRoot(this.#state, entry.id, uploadType) : entry
  }
  /** Where things go that no longer have, or never had, a project. */
  sharedRoot(uploadType: CloudUploadType): DriveEntry {
    const projects = projectsOf(this.#state, this.enterpriseId)
    const shared = projects.find(({ name }) => name === SHARED_PROJECT) ?? projects[0]
    return contentRoot(this.#state, shared?.id ?? 0, uploadType)
  }
  projectOf(entry: DriveEntry): DriveEntry | undefined {
    return this.lineOf(entry).find(({ folderRole }) => folderRole === 1)
  }
}
