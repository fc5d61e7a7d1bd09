import type { Dialogs } from '../../platform/desktop'
import { desktop } from './desktop'
import { inWindowLanguage } from './language'

const told = <Options>(options: Options): Options =>
  JSON.parse(JSON.stringify(options), (_name, value) => (typeof value === 'string' ? inWindowLanguage(value) : value))

/** Those of the system, in the language of the window. */
export const dialogs: Dialogs = {
  openFiles: (options) => desktop().dialogs.openFiles(told(options)),
  chooseFolder: (options) => desktop().dialogs.chooseFolder(told(options)),
  chooseSavePath: (options) => desktop().dialogs.chooseSavePath(told(options)),
  confirm: (question) => desktop().dialogs.confirm(told(question)),
}
