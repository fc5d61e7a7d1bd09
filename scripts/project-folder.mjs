// The folder of the sources, which starts and tests also install and build into.
import fs from 'node:fs'
import path from 'node:path'

export const root = path.dirname(import.meta.dirname)

const LOOK_MS = 300
/** Names the process that installs or builds. */
const holder = path.join(root, 'dist/.set-up')

/** Ends the process with a plain sentence where another user has set the application up, but not to its end. */
export function needOwnFolder() {
  try {
    fs.accessSync(root, fs.constants.W_OK)
  } catch {
    console.error(`The folder ${root} can't be changed by you. Let its owner run this command first, or use a copy.`)
    process.exit(1)
  }
}

/** A holder that was killed has left its name behind. */
function isHeld() {
  try {
    process.kill(Number(fs.readFileSync(holder, 'utf8')), 0)
    return true
  } catch (failure) {
    // Programs of other users may not be asked.
    return failure.code === 'EPERM'
  }
}

/** Two starts at once would install and build into each other's files. Answers how to let the next one go on. */
export function takeTurn() {
  needOwnFolder()
  fs.mkdirSync(path.dirname(holder), { recursive: true })
  for (let isTold = false; ; isTold = true) {
    try {
      fs.writeFileSync(holder, String(process.pid), { flag: 'wx' })
      return () => fs.rmSync(holder, { force: true })
    } catch (failure) {
      if (failure.code !== 'EEXIST') throw failure
    }
    if (isHeld()) {
      if (!isTold) console.log('Another start sets the application up. Waiting for it …')
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, LOOK_MS)
    } else fs.rmSync(holder, { force: true })
  }
}
