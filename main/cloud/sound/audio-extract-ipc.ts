import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import { handle } from '../../core/channels'
import { desktop } from '../../core/desktop'
import { answerWith } from '../answer'
import { mediaKindOf } from '../media-kinds'
import { pickAvFiles } from '../pick-files'
import { collectFiles } from '../queue/collect-files'
import { uploadSounds } from './upload-sounds'

const { audioExtract } = objects
export const hasSound = (name: string): boolean => ['video', 'audio'].includes(mediaKindOf(name) ?? '')

async function extract({ paths, parentId }: { paths: string[]; parentId: number }) {
  const files = await collectFiles(paths ?? [], hasSound)
  if (!files.length) throw defaultError('没有可提取的视频或音频文件')
  const { items, errors } = await uploadSounds({ files, parentId })
  return { uploaded: items.length, failed: files.length - items.length, errors }
}

/** The requests of the `audioExtract` object. */
export function registerAudioExtractIpc(): void {
  handle(audioExtract.pickFiles, async () => ({
    paths: (await pickAvFiles('选择要提取音频的视频/音频', '视频或音频', true)).map(({ path }) => path),
  }))
  handle(audioExtract.pickFolder, async () => {
    const folder = await desktop().dialogs.chooseFolder({ title: '选择要提取音频的文件夹' })
    return { paths: folder ? [folder] : [] }
  })
  handle(audioExtract.extract, (_page, request) => answerWith('音频提取失败', () => extract(request)))
}
