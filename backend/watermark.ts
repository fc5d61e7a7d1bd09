import { copyFile } from 'node:fs/promises'
import { badArgument, missing } from './base/refusal'
import { type Family, members } from './base/routes'
import type { Service } from './base/service'
import { INSPIRATIONS, inspirationFile, inspirationNamed } from './sample/inspirations'
import { frameFile, shoot } from './studio/films'
import { SCRIPTS } from './studio/scripts'

const scriptNamed = (name: string) => SCRIPTS[Number(name) - 1]

export function openFilms({ objects, programs }: Service): void {
  objects.share('films', async (name, target) => {
    const script = scriptNamed(name)
    if (script) await shoot(programs, script, target)
    else if (Object.hasOwn(INSPIRATIONS, name)) await copyFile(inspirationFile(name, 'mp4'), target)
  })
  objects.share('film-covers', async (name, target) => {
    const [line] = scriptNamed(name)?.lines ?? []
    if (line) await programs.ffmpeg(['-i', frameFile(line.frame), target])
    else if (Object.hasOwn(INSPIRATIONS, name)) await copyFile(inspirationFile(name, 'webp'), target)
  })
}

/** The sample behind its own link, else one of the films, the same one every time. */
const filmFor = (url: string) =>
  inspirationNamed(url) ??
  String(([...url].reduce((sum, char) => sum + (char.codePointAt(0) ?? 0), 0) % SCRIPTS.length) + 1)

/** No link is followed here: a film made on this machine stands for the video behind it. */
export const watermark: Family = {
  'POST /api/watermark/task': members(({ service, input }) => {
    const url = input.text('url')
    if (!/^https?:\/\//.test(url)) throw badArgument('链接无效')
    const film = filmFor(url)
    const task: { film: string; status: 0 | 1 | 2 } = { film, status: 0 }
    service.later(1, async () => {
      const made = await service.objects.open(`shared/films/${film}.mp4`).catch((failure) => {
        service.log(`The film for a link could not be made: ${failure}`)
      })
      task.status = made ? 1 : 2
    })
    return { taskId: service.filmTasks.issue(task) }
  }),

  'GET /api/watermark/task/:taskId': members(({ service: { filmTasks, objects }, input }) => {
    const task = filmTasks.look(input.text('taskId'))
    if (!task) throw missing('去水印任务不存在')
    if (task.status !== 1)
      return { status: task.status, message: task.status === 2 ? '视频解析失败，请更换链接' : undefined }
    return {
      status: 1,
      videoUrl: objects.address(`shared/films/${task.film}.mp4`),
      coverUrl: objects.address(`shared/film-covers/${task.film}.webp`),
      title: (scriptNamed(task.film) ?? INSPIRATIONS[task.film])?.title,
    }
  }),
}
