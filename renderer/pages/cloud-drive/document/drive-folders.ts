import type { MaterialProject } from '../../../../common/records/cloud'
import { Store } from '../../../ui/store'
import {
  type CloudTreeNode,
  collectExpandKeys,
  DRIVE_SPACES,
  findTreePath,
  mergeProjectTrees,
  type SpaceFolders,
} from './cloud-tree'

export interface FoldersState {
  tree: readonly CloudTreeNode[]
  /** The folder that all projects lie in; 0 while it isn't known. */
  sharedCatalogId: number
  loading: boolean
  /** Something could not be asked for, and older folders stand in its place. */
  outdated: boolean
  expandedKeys: ReadonlySet<string>
}

/** The projects with their folders of all spaces. */
export class DriveFolders extends Store<FoldersState> {
  #projects: readonly MaterialProject[] = []
  #spaces: readonly SpaceFolders[] = []
  #latest: Promise<void> = Promise.resolve()
  #wasExpanded = false

  constructor() {
    super({ tree: [], sharedCatalogId: 0, loading: true, outdated: false, expandedKeys: new Set() })
  }

  /** Ends when whatever is being asked for is known. */
  get loaded(): Promise<void> {
    return this.#latest
  }

  /** Ends when the newest folders are known, also those that were asked for later. */
  reload(): Promise<void> {
    const load = this.#load(() => this.#latest === load)
    this.#latest = load
    return load
  }

  async #load(isLatest: () => boolean): Promise<void> {
    const { cloud } = window
    this.set({ loading: true })
    const [projects, ...answers] = await Promise.all([
      cloud.materialProjects(),
      ...DRIVE_SPACES.map((uploadType) => cloud.folders({ uploadType })),
    ])
    if (!isLatest()) return this.#latest
    if (projects.ok) this.#projects = projects.data
    this.#spaces = DRIVE_SPACES.flatMap((uploadType, index) => {
      const answer = answers[index]
      const before = this.#spaces.find((space) => space.uploadType === uploadType)
      return (answer?.ok ? { uploadType, folders: answer.data.folders } : before) ?? []
    })
    const tree = mergeProjectTrees(this.#projects, this.#spaces)
    const { sharedCatalogId = 0 } = answers.map((answer) => answer.ok && answer.data).find(Boolean) || {}
    this.set({
      tree,
      sharedCatalogId: sharedCatalogId || this.state.sharedCatalogId,
      loading: false,
      outdated: !projects.ok || answers.some(({ ok }) => !ok),
    })
    // Once, everything stands open; later it is the user's.
    if (this.#wasExpanded || !tree.length) return
    this.#wasExpanded = true
    this.expand(collectExpandKeys(tree))
  }

  /** From the project down to the folder; empty when it has no row. */
  pathTo(folderId: number): CloudTreeNode[] {
    return findTreePath(this.state.tree, folderId)
  }

  projectOf(projectId: number): CloudTreeNode | undefined {
    return this.state.tree.find((node) => node.projectId === projectId)
  }

  expand(keys: readonly string[]): void {
    this.set({ expandedKeys: new Set([...this.state.expandedKeys, ...keys]) })
  }

  toggle(key: string): void {
    const expandedKeys = new Set(this.state.expandedKeys)
    if (!expandedKeys.delete(key)) expandedKeys.add(key)
    this.set({ expandedKeys })
  }
}
