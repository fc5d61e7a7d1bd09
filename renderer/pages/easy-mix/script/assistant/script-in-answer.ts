import type { ScriptTableRow } from './chat-messages'

// Models like to decorate: "**分镜 1**", "### Shot 2:", "- 台词：…".
const SHOT = /^[\s#*\-【]*(?:分镜|镜头|shot)\s*\d+[\s*：:】]*$/i
const LINE = /^[\s*-]*(?:台词|口播|line)[\s*]*[：:][\s*]*(.+)$/i
const SCENE = /^[\s*-]*(?:画面|picture)[\s*]*[：:][\s*]*(.+)$/i

/** The shots of a script that an answer writes in words, with a heading for each. Empty for any other answer. */
export function scriptInAnswer(answer: string): ScriptTableRow[] {
  const rows: ScriptTableRow[] = []
  for (const text of answer.split('\n')) {
    if (SHOT.test(text)) rows.push({ scriptNo: rows.length + 1, lines: [], sceneDesc: '' })
    const row = rows.at(-1)
    const [, line] = LINE.exec(text) ?? []
    const [, scene] = SCENE.exec(text) ?? []
    if (row && line) row.lines.push(line.trim())
    if (row && scene) row.sceneDesc = scene.trim()
  }
  return rows.every(({ lines }) => lines.length) ? rows : []
}
