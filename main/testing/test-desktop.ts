import { tmpdir } from 'node:os'
import { MemoryDesktop } from '../../platform/memory'
import { rememberChosen } from '../core/chosen-files'
import { installDesktop } from '../core/desktop'

/** An application without a window, whose user has chosen all that tests make. */
export function installTestDesktop(options?: ConstructorParameters<typeof MemoryDesktop>[0]): MemoryDesktop {
  const desktop = new MemoryDesktop(options)
  installDesktop(desktop)
  rememberChosen([tmpdir()])
  return desktop
}
