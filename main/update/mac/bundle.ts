import { access, constants, realpath, stat } from 'node:fs/promises'
import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { Machine } from '../machine'

const PLUTIL_LIMIT_MS = 10_000
/** Disk images, temporary folders, and the random places at which the system runs downloaded copies. */
const PASSING_PLACES = /^\/(?:Volumes|(?:private\/)?(?:var\/folders|tmp))\/|\/AppTranslocation\//

/** The bundle that the program runs from; undefined where no other one can take its place. */
export async function resolveWritableBundlePath(executable: string): Promise<string | undefined> {
  const bundle = path.resolve(executable, '../../..')
  if (!bundle.endsWith('.app')) return
  try {
    const real = await realpath(bundle)
    if (PASSING_PLACES.test(real) || !(await stat(real)).isDirectory()) return
    await access(path.dirname(real), constants.W_OK)
    return real
  } catch {
    return
  }
}

/** Rejects unless the new bundle is the same application in the expected version. */
export async function validateNewBundle(
  newApp: string,
  oldApp: string,
  expectedVersion: string,
  run: Machine['run'],
): Promise<void> {
  const read = (app: string, key: string) =>
    run('/usr/bin/plutil', ['-extract', key, 'raw', path.join(app, 'Contents/Info.plist')], PLUTIL_LIMIT_MS).then(
      ({ stdout }) => stdout.trim(),
      () => '',
    )
  const [oldId, newId] = [await read(oldApp, 'CFBundleIdentifier'), await read(newApp, 'CFBundleIdentifier')]
  if (!newId || newId !== oldId) throw defaultError(`更新包 bundle id 不匹配：${newId || '(空)'} != ${oldId || '(空)'}`)
  const version = await read(newApp, 'CFBundleShortVersionString')
  if (version && version !== expectedVersion) throw defaultError(`更新包版本不匹配：${version} != ${expectedVersion}`)
}
