// Puts all layers of one film together. Starts nothing and reads no file.
import { FilterGraph, type Label } from './filter-graph'
import { addEmoji, addPicture, addPictureInput, addSticker } from './overlays'
import { addSegmentInputs, addSegments } from './segments'
import { addSounds } from './sounds'
import type { RenderSources } from './sources'
import type { Stage } from './stage'
import type { FilmTexts } from './texts/add-texts'

export interface FilmGraph {
  inputArgs: string[]
  /** The filters, as FFmpeg reads them. */
  text: string
  picture: Label
  sound?: Label
  /** One frame, as the film's cover. */
  cover: Label
  /** The same frame for file managers, which look into the film itself. */
  thumbnail?: Label
}

const THUMBNAIL_WIDTH = 720

function pickFrame(graph: FilterGraph, picture: Label, frame: number, width?: number): Label {
  const smaller = width !== undefined && `scale=${width}:-2:flags=lanczos`
  return graph.filter(picture, [`trim=start_frame=${frame}:end_frame=${frame + 1}`, 'setpts=PTS-STARTPTS', smaller])
}

export interface FilmSettings {
  texts: FilmTexts
  /** Where in the film its cover is taken. */
  coverSeconds: number
  hasThumbnail: boolean
}

export function buildFilmGraph(
  sources: RenderSources,
  stage: Stage,
  { texts, coverSeconds, hasThumbnail }: FilmSettings,
): FilmGraph {
  const { profile, duration } = stage
  const graph = new FilterGraph()
  const segments = addSegmentInputs(graph, sources.segments)
  const pictures = sources.pictures.map((source) => addPictureInput(graph, source))

  let picture = addSegments(graph, segments, sources.segments, profile)
  for (const [index, source] of sources.pictures.entries())
    picture = addPicture(graph, picture, pictures[index] as number, source, stage)
  for (const source of sources.stickers) picture = addSticker(graph, picture, source, stage)
  if (texts.filter) picture = graph.filter(picture, [texts.filter])
  for (const layer of texts.emoji) picture = addEmoji(graph, picture, layer)

  const sound = addSounds(graph, sources, { segments, pictures }, duration, profile.fps)
  const [film = '', still = '', small] = graph.split(picture, hasThumbnail ? 3 : 2)
  const frame = Math.floor(coverSeconds * profile.fps)
  const cover = pickFrame(graph, still, frame)
  const thumbnail = small && pickFrame(graph, small, frame, Math.min(THUMBNAIL_WIDTH, profile.width))
  return { inputArgs: graph.inputArgs, text: graph.text, picture: film, sound, cover, thumbnail }
}
