import path from 'node:path'
import { projectFolder } from '../studio/programs'

/** Pictures, clips and films that lie beside this file. */
export const sampleFile = (name: string) => path.join(projectFolder, 'backend/sample', name)
