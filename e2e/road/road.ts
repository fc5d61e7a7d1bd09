// From an empty start to films on disk, as a user goes it; each step is timed.
import { execFile } from 'node:child_process'
import path from 'node:path'
import { promisify } from 'node:util'
import { build, type Rollup } from 'vite'
import type { ExportCompositionsResult } from '../../common/records/compose'
import type { MixProject } from '../../common/records/mix-project'
import type { ExportVariant } from '../../common/records/variant'
import { Application } from '../testing/application'
import { findProgram } from '../testing/films'
import type {} from './page'

const PHONE = '13800138000'
const LINES = ['这瓶精华今天只要九十九元', '清爽不粘腻💙换季也稳定', '现在下单还送旅行小样']
export const FILM_SIZE = [540, 960] as const

export interface RoadResult {
  application: Application
  taskId: number
  project: MixProject
  variants: ExportVariant[]
}

export type Step = <Value>(name: string, work: () => Promise<Value>) => Promise<Value>
export const untimed: Step = (_name, work) => work()

/** Ten seconds of a talking test picture. */
async function recordVideo(folder: string): Promise<string> {
  const file = path.join(folder, '我的 口播.mp4')
  const picture = 'testsrc2=s=360x640:r=30:d=10'
  const sound = 'sine=f=330:d=10'
  const inputs = ['-f', 'lavfi', '-i', picture, '-f', 'lavfi', '-i', sound]
  await promisify(execFile)(findProgram('ffmpeg'), ['-v', 'error', ...inputs, '-pix_fmt', 'yuv420p', file])
  return file
}

/** Gives the window what an editor page does with the timeline. */
export async function loadEditorSteps({ page }: Application): Promise<void> {
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    build: { write: false, lib: { entry: 'e2e/road/page.ts', formats: ['iife'], name: 'roadSteps' } },
  })) as Rollup.RollupOutput[]
  await page.addScriptTag({ content: bundle?.output[0].code ?? '' })
}

/** As the owner of the sample studio. */
export async function logIn({ page, backend }: Application): Promise<void> {
  await page.getByTestId('login-method-phone').click()
  await page.getByPlaceholder('请输入手机号').fill(PHONE)
  await page.getByRole('button', { name: '获取' }).click()
  const code = await poll(() => backend.smsCode(PHONE))
  await page.getByPlaceholder('请输入验证码').fill(code)
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '示例工作室' }).waitFor()
}

async function poll<Value>(read: () => Value | undefined): Promise<Value> {
  const deadline = Date.now() + 20_000
  while (Date.now() < deadline) {
    const value = read()
    if (value !== undefined) return value
    await new Promise((resolve) => setTimeout(resolve, 20))
  }
  throw new Error('The awaited value never came')
}

export async function walkRoad(step: Step = untimed): Promise<RoadResult> {
  const application = await step('start', async () => {
    const started = await Application.start({ sample: true, pace: 0.1 })
    await started.page.getByTestId('login-method-phone').waitFor()
    return started
  })
  try {
    const { page, backend, folder } = application
    await step('log-in', () => logIn(application))
    await step('sample-drive', () => backend.sampleFilled)
    await loadEditorSteps(application)
    const localFile = await recordVideo(folder)
    const taskId = await step('recognise', () =>
      page.evaluate(async (file) => {
        const projects = await window.cloud.materialProjects()
        const project = projects.ok ? projects.data.find(({ name }) => name !== '共享项目') : undefined
        if (!project) throw new Error('There is no material project')
        return (await window.remake.run({ localFile: file, catalogId: project.id })).taskId
      }, localFile),
    )
    const project = await step('build-timeline', () =>
      page.evaluate(([task, lines]) => window.road.buildProject(task, lines), [taskId, LINES] as const),
    )
    await step('save', () =>
      page.evaluate(([task, saved]) => window.road.save(task, saved), [taskId, project] as const),
    )
    const variants = await step('variants', () => page.evaluate((saved) => window.road.variants(saved, 10), project))
    return { application, taskId, project, variants }
  } catch (failure) {
    await application.close()
    throw failure
  }
}

export const exportFilms = (
  { page, folder }: Application,
  variants: ExportVariant[],
  folderName: string,
): Promise<ExportCompositionsResult> =>
  page.evaluate((request) => window.timeline.exportCompositions(request), {
    jobId: folderName,
    variants,
    outputDirectory: path.join(folder, 'films'),
    folderName,
    outputWidth: FILM_SIZE[0],
    outputHeight: FILM_SIZE[1],
    fps: 30,
  })
