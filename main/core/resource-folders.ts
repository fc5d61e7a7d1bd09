import path from 'node:path'
import { desktop } from './desktop'

/** Where the application's own programs and fonts may lie, the likeliest place first. */
export function resourceFolders(): string[] {
  const { packaged, folders } = desktop()
  if (packaged) return [folders.resources]
  const program = path.dirname(process.argv[1] ?? process.cwd())
  const places = [path.join(program, '../../resources'), folders.resources, path.resolve('resources')]
  return [...new Set(places.map((place) => path.normalize(place)))]
}
