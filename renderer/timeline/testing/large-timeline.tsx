// 100 slots, 30 tracks and 2,000 clips with pictures, as a task stores them. Opened by the measures of the timeline.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { MixProject } from '../../../common/records/mix-project'
import { readProject } from '../../model/reader/read-project'
import { randomProject } from '../../model/testing/random-project'
import { setActivePage } from '../../shell/active-page'
import { ToastProvider } from '../../ui/toast/toast'
import { TimelineEditor } from '../timeline-editor'
import '../../ui/styles.css'

function picture(hue: number): string {
  const canvas = document.createElement('canvas')
  canvas.width = 180
  canvas.height = 320
  const context = canvas.getContext('2d')
  for (let line = 0; context && line < 320; line += 8) {
    context.fillStyle = `hsl(${hue + line / 4} 50% ${30 + (line % 40)}%)`
    context.fillRect(0, line, 180, 8)
  }
  return canvas.toDataURL('image/jpeg')
}

function withPictures(project: MixProject): MixProject {
  const pictures = Array.from({ length: 12 }, (_, index) => picture(index * 30))
  for (const clip of project.tracks.flatMap((track) => track.clips)) {
    if (clip.kind === 'video') clip.thumbnailUrl = pictures[(clip.importOrder ?? 0) % pictures.length]
  }
  return project
}

const stored = JSON.stringify(
  withPictures(randomProject(2, { slots: [100, 100], videoTracks: [7, 7], voiceGroups: [3, 3] })),
)

function openTimeline(): void {
  const project = readProject(JSON.parse(stored)) ?? undefined
  const root = createRoot(document.querySelector('main') ?? document.body)
  flushSync(() =>
    root.render(
      <ToastProvider>
        <TimelineEditor initialProject={project} />
      </ToastProvider>,
    ),
  )
}

setActivePage('mix-edit')
Object.assign(window, { openTimeline })
if (!location.search) openTimeline()
