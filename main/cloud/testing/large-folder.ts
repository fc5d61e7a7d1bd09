import { readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { buildSpriteIndex } from '../../media/video-assets'

export const ENTRIES = 5000

/** Writes files straight into the stored tables of a backend that rests; uploading them would take minutes. */
export function fillFolder(folder: string, parentId: number): void {
  const file = path.join(folder, 'backend/tables/drive.json')
  const { lastId, rows } = JSON.parse(readFileSync(file, 'utf8'))
  const root = rows.find((row: { id: number }) => row.id === parentId)
  const frames = buildSpriteIndex(10, 1)
  const added = Array.from({ length: ENTRIES }, (_, index) => {
    const key = `${root.enterpriseId}/1/files/${index}`
    const file = { objectKey: `${key}.mp4`, size: 5_000_000, coverKey: `${key}.webp`, spriteKey: `${key}-1.webp` }
    const indexJson = JSON.stringify({ ...frames, images: [file.spriteKey] })
    const times = { createTime: root.createTime, updateTime: root.createTime }
    const place = {
      parentId,
      enterpriseId: root.enterpriseId,
      uploadType: 1,
      folder: false,
      folderRole: 0,
      position: 0,
    }
    return { id: lastId + index + 1, name: `片段 ${index + 1}.mp4`, ...place, ...times, file: { ...file, indexJson } }
  })
  writeFileSync(file, JSON.stringify({ lastId: lastId + ENTRIES, rows: [...rows, ...added] }))
}
