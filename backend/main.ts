import path from 'node:path'
import { AlreadyRunning } from './base/address'
import { SAMPLE_PHONE } from './sample/account'
import { type Backend, startBackend } from './server'

const given = process.argv[2]
const folder = process.env.QUORIX_DATA_DIR ? path.join(process.env.QUORIX_DATA_DIR, 'backend') : given

async function run() {
  if (!folder) throw new Error('Name the folder for the data: set QUORIX_DATA_DIR, or give it as the argument.')
  let backend: Backend
  try {
    backend = await startBackend({ folder: path.resolve(folder), sample: true, log: console.log })
  } catch (failure) {
    if (!(failure instanceof AlreadyRunning)) throw failure
    console.log(`backend ready ${failure.url}`)
    return
  }
  console.log(`backend ready ${backend.url}`)
  console.log(`Sample account: phone ${SAMPLE_PHONE}; the code appears here when it is asked for`)
  console.log(`Login by user id: secret ${backend.loginSecret}`)

  let stopping = false
  const stop = () => {
    if (stopping) return
    stopping = true
    void backend.stop().then(() => process.exit(0))
  }
  process.on('SIGINT', stop)
  process.on('SIGTERM', stop)
}

run().catch((failure) => {
  console.error(failure instanceof Error ? failure.message : failure)
  process.exit(1)
})
