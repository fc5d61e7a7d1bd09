// Every backend path of these services; a backend that names one otherwise needs changes only here.
const CLOUD = '/api/cloud'
const IMAGE_GEN = '/api/image-gen'
const USER_VOICE = '/api/user-voice'

export const DRIVE_API = {
  projects: `${CLOUD}/material/projects`,
  newProject: `${CLOUD}/material/project`,
  projectRoots: `${CLOUD}/material/project-roots`,
  folders: `${CLOUD}/folders`,
  browse: `${CLOUD}/browse`,
  allFiles: `${CLOUD}/all/files`,
  stats: `${CLOUD}/stats`,
  recycle: `${CLOUD}/recycle`,
  emptyRecycleBin: `${CLOUD}/recycle/empty`,
  purgeExpired: `${CLOUD}/recycle/purge-expired`,
  newFolders: `${CLOUD}/batch/folder`,
  sortFolders: `${CLOUD}/batch/folder-sort`,
  rename: `${CLOUD}/batch/rename`,
  move: `${CLOUD}/batch/move`,
  delete: `${CLOUD}/batch/delete`,
  purge: `${CLOUD}/batch/purge`,
  restore: `${CLOUD}/batch/restore`,
  query: `${CLOUD}/batch/query`,
  download: `${CLOUD}/batch/download`,
  uploadCredential: `${CLOUD}/upload/credential`,
  uploadConfirm: `${CLOUD}/upload/confirm`,
}

export const IMAGE_GEN_API = {
  options: `${IMAGE_GEN}/options`,
  uploadCredential: `${IMAGE_GEN}/upload/credential`,
  uploadConfirm: `${IMAGE_GEN}/upload/confirm`,
  understand: `${IMAGE_GEN}/understand`,
  newTasks: `${IMAGE_GEN}/task`,
  tasks: `${IMAGE_GEN}/task/page`,
  clearTasks: `${IMAGE_GEN}/task/clear`,
  deleteTasks: `${IMAGE_GEN}/task/batch-delete`,
  restoreTasks: `${IMAGE_GEN}/task/batch-restore`,
  purgeTasks: `${IMAGE_GEN}/task/batch-purge`,
  textEdit: `${IMAGE_GEN}/text-edit`,
  mergePrompt: `${IMAGE_GEN}/replicate/merge-prompt`,
  newReplicateTask: `${IMAGE_GEN}/replicate/task`,
  replicateUnderstand: `${IMAGE_GEN}/replicate/understand`,
  sceneMatch: `${IMAGE_GEN}/scene-match`,
  task: (id: number) => `${IMAGE_GEN}/task/${id}`,
  resultTexts: (taskId: number, index: number) => `${IMAGE_GEN}/task/${taskId}/result/${index}/texts`,
  resultDownload: (taskId: number, index: number) => `${IMAGE_GEN}/task/${taskId}/result/${index}/download`,
}

export const LIBRARY_API = {
  music: '/api/bgm/list',
  stickerCategories: '/api/sticker/categories',
  stickers: '/api/sticker/assets',
}

export const USER_VOICE_API = {
  list: `${USER_VOICE}/list`,
  create: USER_VOICE,
  uploadCredential: `${USER_VOICE}/upload/credential`,
  voice: (id: number) => `${USER_VOICE}/${id}`,
  preview: (id: number) => `${USER_VOICE}/${id}/preview`,
}

/** Adds the members that are given to a path's query. */
export function withQuery(path: string, query: object): string {
  const text = new URLSearchParams()
  for (const [key, value] of Object.entries(query)) if (value !== undefined && value !== null) text.set(key, value)
  return text.size ? `${path}?${text}` : path
}
