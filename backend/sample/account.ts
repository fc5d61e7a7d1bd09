/*
 * Creates a sample account when there are no users yet and fills it with a ready task, a voice and
 * projects of clips, pictures, stickers and songs. openSampleAccount decides whether there is work
 * and sets the order: the task, then the voice, then all projects side by side. Filler makes files
 * in a temporary work folder and adds a drive entry once a file is kept. Steps look for what
 * exists before making it, and sampleFilled turns true only at the end, so a broken-off run goes
 * on at the next start.
 */
import { randomUUID } from 'node:crypto'
import { copyFile, mkdir } from 'node:fs/promises'
import path from 'node:path'
import type { CloudUploadType } from '../../common/records/cloud'
import type { Service } from '../base/service'
import type { DriveEntry, User } from '../base/state'
import { addEntry, addProject, contentRoot, projectsOf } from '../drive/projects'
import { toRecognition } from '../remix/recognition'
import { addTask, keepRecognition } from '../remix/tasks'
import { Keeper } from '../studio/assets'
import { record } from '../studio/music/song'
import { SONGS } from '../studio/music/songs'
import { Programs } from '../studio/programs'
import { voiceOf } from '../studio/speakers'
import { speak } from '../studio/speech'
import { STICKERS } from '../studio/stickers/catalogue'
import { paint } from '../studio/stickers/paint'
import { openEnterprise } from '../team'
import { localWechat } from '../wechat'
import { SAMPLE_PROJECTS, type SampleProject } from './content'
import { sampleFile } from './files'
import { fromShelf } from './shelf'
import { SPOKEN_FILMS } from './spoken-films'

export const SAMPLE_PHONE = '13800138000'
/**
 * removeTasks erases files of this upload type, so film and sound of the sample task go with it
 * unless another task uses them.
 */
const DRAFT_BOX = 3
/** The voice of the sample film. */
const SPEAKER = 101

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
  /** A folder for what is being made. */
  readonly work: string

  constructor(service: Service, programs: Programs, user: User, work: string) {
    this.#service = service
    this.#programs = programs
    this.#keeper = new Keeper(programs, service.objects)
    this.#user = user
    this.work = work
  }

  /**
   * Parent and name alone decide what is already there, so names within one folder have to differ,
   * or one file would pass for another.
   */
  #find(parentId: number, name: string): DriveEntry | undefined {
    return this.#service.state.drive.find((entry) => entry.parentId === parentId && entry.name === name)
  }
  /**
   * There is no await between looking and adding, so two callers cannot both add the folder.
   */
  #folder({ id: parentId, uploadType, enterpriseId }: DriveEntry, name: string): DriveEntry {
    const folder = { enterpriseId, parentId, name, uploadType, folder: true }
    return this.#find(parentId, name) ?? addEntry(this.#service.state, folder)
  }

  async #file({ parentId, uploadType, name, recipe, make }: SampleFile): Promise<DriveEntry> {
    const known = this.#find(parentId, name)
    if (known) return known
    const set = await fromShelf(this.work, recipe, async (folder) => {
      // A random name keeps files made at the same time apart; the ending is kept because ffmpeg
      // picks the output format by it.
      const target = path.join(this.work, `${randomUUID()}${path.extname(name)}`)
      await make(target)
      await this.#keeper.makeSet(target, folder)
    })
    const { enterpriseId, id: userId } = this.#user
    const file = await this.#keeper.keepSet({ enterpriseId, userId }, set)
    // The entry comes last: a run broken off before this leaves none, so the next one takes the
    // file up again.
    return addEntry(this.#service.state, { enterpriseId, parentId, name, uploadType, file })
  }

  #clips(root: DriveEntry, { folders }: SampleProject): Promise<unknown>[] {
    return folders.flatMap(({ name, clips }) => {
      const folder = this.#folder(root, name)
      // The key names the clip on disk and the value its title in the drive; this inner name hides
      // that of the folder.
      return Object.entries(clips).map(([clip, name]) =>
        this.#file({
          parentId: folder.id,
          uploadType: 1,
          name: `${name}.mp4`,
          recipe: { clip },
          make: (target) => copyFile(sampleFile(`clips/${clip}.mp4`), target),
        }),
      )
    })
  }

  /**
   * Returns the running work without awaiting it, so the caller can wait for all projects at once.
   * Stickers are picked by title and songs by name; an entry of the sample that matches none is
   * left out without an error.
   */
  project(sample: SampleProject): Promise<unknown>[] {
    const { state } = this.#service
    const { enterpriseId } = this.#user
    const known = projectsOf(state, enterpriseId).find(({ name }) => name === sample.name)
    const project = known ?? addProject(state, enterpriseId, sample.name)
    // The same numbers are the upload types of the files put there: 1 for clips, 6 for pictures
    // and stickers, 4 for songs.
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
        make: (target: string) => this.#programs.ffmpeg(['-i', sampleFile(`${frame}.webp`), target]),
      })),
      ...stickers.map((sticker) => ({
        parentId: stickerFolder.id,
        uploadType: 6 as const,
        name: `${sticker.title}.png`,
        recipe: sticker,
        make: (target: string) => paint(sticker.svg, target),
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
    const [{ title, lines }] = SPOKEN_FILMS
    const [project] = projectsOf(state, enterpriseId)
    // A task with this title means that an earlier run got this far. The project has to exist by
    // now, since the sample projects are added only after this method is done.
    if (!project || state.remixTasks.find((task) => task.title === title)) return
    const film = sampleFile('films/1.mp4')
    const source = (ending: string, make: SampleFile['make']) =>
      this.#file({ parentId: 0, uploadType: DRAFT_BOX, name: `${title}.${ending}`, recipe: { title, ending }, make })
    // The task refers to both files by id, so it can be added only when both are in the drive.
    const [video, audio] = await Promise.all([
      source('mp4', (target) => copyFile(film, target)),
      source('mp3', (target) => this.#programs.ffmpeg(['-i', film, '-vn', '-ac', '1', '-b:a', '128k', target])),
    ])
    const task = addTask(this.#service, {
      enterpriseId,
      title,
      catalogId: project.id,
      sourceType: 1,
      videoFileId: video.id,
      audioFileId: audio.id,
    })
    await keepRecognition(this.#service, task, toRecognition(lines))
  }

  /** A cloned voice, ready to be heard and to read films. */
  async voice(): Promise<void> {
    const { state, objects } = this.#service
    const { enterpriseId, id: userId } = this.#user
    if (state.voices.find((voice) => voice.enterpriseId === enterpriseId)) return
    const speaker = voiceOf(SPEAKER)?.speaker
    const previewText = SPOKEN_FILMS[0].lines[0]?.text ?? ''
    if (!speaker) return
    const target = path.join(this.work, 'voice.mp3')
    await speak(this.#programs, [{ text: previewText, speaker, target }])
    const previewKey = objects.newKey({ enterpriseId, userId }, 'mp3', 'voices')
    // Stored before the row is added, so that previewKey does not point at a sound that is not
    // there yet.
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
  // Without the sample user there is nothing to fill, and a filled drive is not filled twice. The
  // value false, left by a broken-off run, passes.
  if (!user || !enterprise || enterprise.sampleFilled) return undefined
  if (isFirstStart) state.enterprises.update(enterprise, { sampleFilled: false })

  const opening = objects.draft().then(async (work) => {
    await mkdir(work)
    // The window is opening meanwhile, so this work takes what that leaves.
    return new Filler(service, new Programs(signal, { atOnce: 4, niceness: 5 }), user, work)
  })
  // A promise of its own, so that whoever waits through service.filling can have the task before
  // the rest is done.
  const task = opening.then((filler) => filler.task())
  const fill = async () => {
    const filler = await opening
    try {
      await task
      await filler.voice()
      await Promise.all(SAMPLE_PROJECTS.flatMap((project) => filler.project(project)))
      // Reached only if everything above succeeded; otherwise the flag stays false and the next
      // start fills the gaps.
      state.enterprises.update(enterprise, { sampleFilled: true })
    } catch (failure) {
      // A failure while filling ends here and does not reject the returned promise; after an abort
      // it is not logged either.
      if (!signal.aborted) log(`The sample material is incomplete: ${failure}`)
    } finally {
      await objects.discard(filler.work)
    }
  }
  const drive = fill().finally(() => {
    service.filling = undefined
  })
  // The finally callback above runs in a later microtask at the earliest, so the field is set here
  // before it is cleared there. The task's failure can be dropped because fill awaits the same
  // promise and reports it.
  service.filling = { enterpriseId: enterprise.id, task: task.catch(() => undefined), drive }
  return drive
}
