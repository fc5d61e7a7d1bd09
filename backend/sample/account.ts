import { randomUUID } from 'node:crypto'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { CloudUploadType } from '../../common/records/cloud'
import type { Service } from '../base/service'
import type { DriveEntry, User } from '../base/state'
import { addEntry, addProject, contentRoot, projectsOf } from '../drive/projects'
import { toRecognition } from '../remix/recognition'
import { addTask, keepRecognition } from '../remix/tasks'
import { Keeper } from '../studio/assets'
import { film, frameFile, shoot, withSound } from '../studio/films'
import { record } from '../studio/music/song'
import { SONGS } from '../studio/music/songs'
import { Programs } from '../studio/programs'
import { SCRIPTS } from '../studio/scripts'
import { speak } from '../studio/speech'
import { STICKERS } from '../studio/stickers/catalogue'
import { paint } from '../studio/stickers/paint'
import { openEnterprise } from '../team'
import { localWechat } from '../wechat'
import { SAMPLE_PROJECTS, type SampleClip, type SampleProject } from './content'
import { fromShelf } from './shelf'

export const SAMPLE_PHONE = '13800138000'
const DRAFT_BOX = 3

interface SampleFile {
  parentId: number
  uploadType: CloudUploadType
  name: string
  /** What the file is made from; equal recipes give equal files. */
  recipe: unknown
  make: (target: string) => Promise<unknown>
}

/** Fills the sample drive. What is there already stays, so that an interrupted first start can go on. */
class Filler {
  readonly #service: Service
  readonly #programs: Programs
  readonly #keeper: Keeper
  readonly #user: User
  readonly #work: string

  constructor(service: Service, programs: Programs, user: User, work: string) {
    this.#service = service
    this.#programs = programs
    this.#keeper = new Keeper(programs, service.objects)
    this.#user = user
    this.#work = work
  }

  #find(parentId: number, name: string): DriveEntry | undefined {
    return this.#service.state.drive.find((entry) => entry.parentId === parentId && entry.name === name)
  }
  #folder({ id: parentId, uploadType, enterpriseId }: DriveEntry, name: string): DriveEntry {
    const folder = { enterpriseId, parentId, name, uploadType, folder: true }
    return this.#find(parentId, name) ?? addEntry(this.#service.state, folder)
  }

  async #file({ parentId, uploadType, name, recipe, make }: SampleFile): Promise<DriveEntry> {
    const known = this.#find(parentId, name)
    if (known) return known
    const set = await fromShelf(this.#work, recipe, async (folder) => {
      const target = path.join(this.#work, `${randomUUID()}${path.extname(name)}`)
      await make(target)
      await this.#keeper.makeSet(target, folder)
    })
    const { enterpriseId, id: userId } = this.#user
    const file = await this.#keeper.keepSet({ enterpriseId, userId }, set)
    return addEntry(this.#service.state, { enterpriseId, parentId, name, uploadType, file })
  }

  #clips(root: DriveEntry, { folders }: SampleProject): Promise<unknown>[] {
    return folders.flatMap(({ name, clips }) => {
      const folder = this.#folder(root, name)
      return clips.map((clip) =>
        this.#file({
          parentId: folder.id,
          uploadType: 1,
          name: `${clip.name}.mp4`,
          recipe: clip,
          make: (target) => this.#shoot(clip, target),
        }),
      )
    })
  }

  async #shoot({ line, ...shot }: SampleClip, target: string): Promise<void> {
    if (!line) return film(this.#programs, shot, target)
    const [picture, sound] = [`${target}.silent.mp4`, `${target}.mp3`]
    await film(this.#programs, shot, picture)
    await speak(this.#programs, [{ text: line, speaker: SCRIPTS[0].speaker, target: sound }])
    await withSound(this.#programs, picture, sound, target)
  }

  project(sample: SampleProject): Promise<unknown>[] {
    const { state } = this.#service
    const { enterpriseId } = this.#user
    const known = projectsOf(state, enterpriseId).find(({ name }) => name === sample.name)
    const project = known ?? addProject(state, enterpriseId, sample.name)
    const [videos, images, music] = ([1, 6, 4] as const).map((space) => contentRoot(state, project.id, space))
    if (!videos || !images || !music) return []

    const stickers = STICKERS.flatMap((group) => group.stickers).filter(({ title }) => sample.stickers.includes(title))
    const stickerFolder = this.#folder(images, '贴纸')
    const songs = SONGS.filter(({ name }) => sample.songs.includes(name))
    const files: SampleFile[] = [
      ...Object.entries(sample.pictures).map(([name, frame]) => ({
        parentId: images.id,
        uploadType: 6 as const,
        name: `${name}.jpg`,
        recipe: { frame },
        make: (target: string) => this.#programs.ffmpeg(['-i', frameFile(frame), target]),
      })),
      ...stickers.map((sticker) => ({
        parentId: stickerFolder.id,
        uploadType: 6 as const,
        name: `${sticker.title}.png`,
        recipe: sticker,
        make: (target: string) => paint(this.#programs, sticker.svg, target),
      })),
      ...songs.map((song) => ({
        parentId: music.id,
        uploadType: 4 as const,
        name: `${song.name}.mp3`,
        recipe: song,
        make: (target: string) => record(this.#programs, song, target),
      })),
    ]
    return [...this.#clips(videos, sample), ...files.map((file) => this.#file(file))]
  }

  /** A task that is ready to be cut: its film, its sound, and the words that are really spoken in it. */
  async task(): Promise<void> {
    const { state } = this.#service
    const { enterpriseId } = this.#user
    const [script] = SCRIPTS
    const [project] = projectsOf(state, enterpriseId)
    if (!project || state.remixTasks.find((task) => task.title === script.title)) return
    const reel = await fromShelf(this.#work, { reel: script }, async (folder) => {
      const spoken = await shoot(this.#programs, script, path.join(folder, 'film.mp4'))
      await writeFile(path.join(folder, 'spoken.json'), JSON.stringify(spoken))
    })
    const spoken = JSON.parse(await readFile(path.join(reel, 'spoken.json'), 'utf8'))
    const cut = (name: string, options: string[]) =>
      this.#file({
        parentId: 0,
        uploadType: DRAFT_BOX,
        name: `${script.title}.${name}`,
        recipe: { reel: script, name },
        make: (target) => this.#programs.ffmpeg(['-i', path.join(reel, 'film.mp4'), ...options, target]),
      })
    const video = await cut('mp4', ['-c', 'copy', '-movflags', '+faststart'])
    const audio = await cut('mp3', ['-vn', '-ac', '1', '-b:a', '128k'])
    const task = addTask(this.#service, {
      enterpriseId,
      title: script.title,
      catalogId: project.id,
      sourceType: 1,
      videoFileId: video.id,
      audioFileId: audio.id,
    })
    await keepRecognition(this.#service, task, toRecognition(spoken))
  }

  /** A cloned voice, ready to be heard and to read films. */
  async voice(): Promise<void> {
    const { state, objects } = this.#service
    const { enterpriseId, id: userId } = this.#user
    if (state.voices.find((voice) => voice.enterpriseId === enterpriseId)) return
    const [{ speaker, lines }] = SCRIPTS
    const previewText = lines[0]?.text ?? ''
    const target = path.join(this.#work, 'voice.mp3')
    await speak(this.#programs, [{ text: previewText, speaker, target }])
    const previewKey = objects.newKey({ enterpriseId, userId }, 'mp3', 'voices')
    await objects.keep(target, previewKey)
    const now = new Date().toISOString()
    state.voices.add({
      enterpriseId,
      name: '示例音色',
      sampleKey: '',
      status: 1,
      failReason: '',
      speaker,
      previewText,
      previewStatus: 1,
      previewKey,
      createTime: now,
      updateTime: now,
    })
  }
}

/** Opens the sample account on a first start. The promise ends when its drive is filled. */
export function openSampleAccount(service: Service, signal: AbortSignal): Promise<void> | undefined {
  const { state, objects, log } = service
  const isFirstStart = state.users.all().length === 0
  const user = isFirstStart
    ? openEnterprise(service, {
        phone: SAMPLE_PHONE,
        nickname: '示例用户',
        enterpriseName: '示例工作室',
        wechat: localWechat(),
      })
    : state.users.find(({ phone }) => phone === SAMPLE_PHONE)
  const enterprise = user && state.enterprises.get(user.enterpriseId)
  if (!user || !enterprise || enterprise.sampleFilled) return undefined
  if (isFirstStart) state.enterprises.update(enterprise, { sampleFilled: false })

  const fill = async () => {
    const work = await objects.draft()
    await mkdir(work)
    try {
      // The window is opening meanwhile, so this work takes what that leaves.
      const programs = new Programs(signal, { atOnce: 4, niceness: 5 })
      const filler = new Filler(service, programs, user, work)
      // First the task, since the first page shows it.
      await filler.task()
      await filler.voice()
      await Promise.all(SAMPLE_PROJECTS.flatMap((project) => filler.project(project)))
      state.enterprises.update(enterprise, { sampleFilled: true })
    } catch (failure) {
      if (!signal.aborted) log(`The sample material is incomplete: ${failure}`)
    } finally {
      await objects.discard(work)
    }
  }
  const done = fill().finally(() => {
    service.filling = undefined
  })
  service.filling = { enterpriseId: enterprise.id, done }
  return done
}
