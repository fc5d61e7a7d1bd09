// Puts all layers of one film together. Starts nothing and reads no file.
import { resolveExportContentMetrics } from '../../../common/export-settings'
import { FilterGraph, type Label } from './filter-graph'
import { addPicture, addPictureInput, addSticker, type Stage } from './overlays'
import type { RenderProfile } from './profiles'
import { addSegmentInputs, addSegments } from './segments'
import { addSounds } from './sounds'
import type { RenderSources } from './sources'

export interface FilmGraph {
  inputArgs: string[]
  /** The filters, as FFmpeg reads them. */
  text: string
  picture: Label
  sound?: Label
}

/** `textFilter` draws all texts; a film without any has none. */
export function buildFilmGraph(
  sources: RenderSources,
  profile: RenderProfile,
  duration: number,
  textFilter?: string,
): FilmGraph {
  const graph = new FilterGraph()
  const stage: Stage = { ...resolveExportContentMetrics(profile), profile, duration }
  const segments = addSegmentInputs(graph, sources.segments)
  const pictures = sources.pictures.map((source) => addPictureInput(graph, source))

  let picture = addSegments(graph, segments, sources.segments, profile)
  for (const [index, source] of sources.pictures.entries())
    picture = addPicture(graph, picture, pictures[index] as number, source, stage)
  for (const source of sources.stickers) picture = addSticker(graph, picture, source, stage)
  if (textFilter) picture = graph.filter(picture, [textFilter])

  const sound = addSounds(graph, sources, { segments, pictures }, duration, profile.fps)
  return { inputArgs: graph.inputArgs, text: graph.text, picture, sound }
}
