// The folder of the sources, which starts and tests also install and build into.
import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

export const root = path.dirname(import.meta.dirname)

const LOOK_MS = 300
const SIGN_MS = 2000
const SILENCE_MS = 60_000
/** Names the process that installs or builds, which touches it as long as it does. */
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

/** A holder that was killed has left its name behind, and its number may be another program's by now. */
function isHeld() {
  try {
    if (Date.now() - fs.statSync(holder).mtimeMs > SILENCE_MS) return false
    process.kill(Number(fs.readFileSync(holder, 'utf8')), 0)
    return true
  } catch (failure) {
    // Programs of other users may not be asked.
    return failure.code === 'EPERM'
  }
}

/** Two starts at once would install and build into each other's files. Answers how to let the next one go on. */
export async function takeTurn() {
  needOwnFolder()
  fs.mkdirSync(path.dirname(holder), { recursive: true })
  for (let isTold = false; ; isTold = true) {
    try {
      fs.writeFileSync(holder, String(process.pid), { flag: 'wx' })
      break
    } catch (failure) {
      if (failure.code !== 'EEXIST') throw failure
    }
    if (isHeld()) {
      if (!isTold) console.log('Another start sets the application up. Waiting for it …')
      await wait(LOOK_MS)
    } else fs.rmSync(holder, { force: true })
  }
  const sign = setInterval(() => fs.utimes(holder, new Date(), new Date(), () => undefined), SIGN_MS)
  return () => {
    clearInterval(sign)
    fs.rmSync(holder, { force: true })
  }
}
