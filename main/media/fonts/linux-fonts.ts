// Linux has no fixed font files; fontconfig knows what is installed.
import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readFile, rename, stat, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from '../../core/desktop'
import { runProgram } from '../start-program'
import { extractFace, fontFileSupportsCjk } from './font-file'
import type { FontFace } from './system-fonts'

interface Match {
  file: string
  families: string[]
  /** Of the font within a collection. */
  index: number
}

const matches = new Map<string, Promise<Match | undefined>>()

/** Fontconfig's best match; it answers something else when it lacks what was asked for. */
function match(pattern: string): Promise<Match | undefined> {
  const known = matches.get(pattern)
  if (known) return known
  const asked = runProgram('fc-match', ['-f', '%{file}\n%{family}\n%{index}', '--', pattern]).then(
    ({ stdout }) => {
      const [file = '', families = '', index = '0'] = stdout.split('\n')
      // The upper half of the number names an instance of a variable font.
      return { file, families: families.toLowerCase().split(','), index: Number(index) & 0xffff }
    },
    () => undefined,
  )
  matches.set(pattern, asked)
  return asked
}

const extractions = new Map<string, Promise<string>>()

async function writeFace(file: string, index: number, target: string): Promise<string> {
  const draft = `${target}.${process.pid}`
  await mkdir(path.dirname(target), { recursive: true })
  await writeFile(draft, extractFace(await readFile(file), index))
  await rename(draft, target)
  return target
}

/** FFmpeg draws with a collection's first font, which may have the letter forms of another country. */
async function singleFace({ file, index }: Match): Promise<string> {
  if (index === 0) return file
  const { size, mtimeMs } = await stat(file)
  const name = createHash('sha1').update(`${file}|${index}|${size}|${mtimeMs}`).digest('hex')
  const target = path.join(desktop().folders.userData, 'subtitle-fonts', `${name}.otf`)
  if (existsSync(target)) return target
  const running = extractions.get(target) ?? writeFace(file, index, target).finally(() => extractions.delete(target))
  extractions.set(target, running)
  return running
}

const escapePattern = (family: string) => family.replace(/[\\:,-]/g, '\\$&')

/** The file of the family, else of the system's Chinese font. */
export async function findLinuxFont({ family, bold, italic }: FontFace): Promise<string> {
  const style = `${bold ? ':bold' : ''}${italic ? ':italic' : ''}`
  const named = await match(escapePattern(family) + style)
  if (named?.families.includes(family.toLowerCase())) return singleFace(named)
  const chinese = await match(`:lang=zh-cn${style}`)
  if (chinese && fontFileSupportsCjk(chinese.file)) return singleFace(chinese)
  matches.clear()
  throw new Error('系统中没有可用的中文字体，无法合成字幕。请安装软件包 fontconfig 和 fonts-noto-cjk 后重试。')
}
