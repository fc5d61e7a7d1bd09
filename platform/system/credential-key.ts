// The key lies with the system: wrapped for the user on Windows, in the login keychain on macOS, in the secret service on
// Linux. Where none of these answers, and for copies with a data folder of their own, it lies in a file that only the user
// can read; that keeps out other users and stray copies of the session file, but not the user's own programs.
import { randomBytes } from 'node:crypto'
import { chmod, mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { runPowerShell, runProgram } from './run-program'

const KEY_LENGTH = 32
const ENTRY = 'quorix-session'
/** For all calls together: the login waits for them. */
const STORE_LIMIT_MS = 5000

const parseKey = (text: string) => {
  const key = Buffer.from(text, 'base64')
  return key.length === KEY_LENGTH ? key : undefined
}

export async function credentialKey(dataFolder: string): Promise<Buffer> {
  const file = path.join(dataFolder, 'credential.key')
  const kept = await readFile(file, 'utf8').catch(() => '')
  if (process.platform === 'win32') return windowsKey(file, kept)
  const held = parseKey(kept)
  if (held) return held
  const stored = process.env.QUORIX_DATA_DIR ? undefined : await systemKey()
  if (stored) return stored
  const fresh = randomBytes(KEY_LENGTH)
  await keep(file, fresh.toString('base64'))
  return fresh
}

async function keep(file: string, text: string) {
  await mkdir(path.dirname(file), { recursive: true })
  await writeFile(file, text, { mode: 0o600 })
  await chmod(file, 0o600)
}

async function windowsKey(file: string, wrapped: string): Promise<Buffer> {
  const unwrap =
    '$secret=$value|ConvertTo-SecureString;[Runtime.InteropServices.Marshal]::PtrToStringBSTR([Runtime.InteropServices.Marshal]::SecureStringToBSTR($secret))'
  const held = wrapped && parseKey((await runPowerShell(unwrap, wrapped)).output)
  if (held) return held
  const fresh = randomBytes(KEY_LENGTH)
  const wrap = 'ConvertFrom-SecureString (ConvertTo-SecureString $value -AsPlainText -Force)'
  const { code, output } = await runPowerShell(wrap, fresh.toString('base64'))
  if (code !== 0 || !output) throw new Error('Windows did not protect the key')
  await keep(file, output)
  return fresh
}

/** The key of the system's store, made when there is none; undefined when no store answers. */
async function systemKey(): Promise<Buffer | undefined> {
  const mac = process.platform === 'darwin'
  const limit = Date.now() + STORE_LIMIT_MS
  const timeout = () => Math.max(1, limit - Date.now())
  const read = async () => {
    const lookup = mac
      ? runProgram('security', ['find-generic-password', '-s', ENTRY, '-a', 'key', '-w'], { timeout: timeout() })
      : runProgram('secret-tool', ['lookup', 'application', ENTRY], { timeout: timeout() })
    return parseKey((await lookup).output)
  }
  const held = await read()
  if (held) return held
  const fresh = randomBytes(KEY_LENGTH).toString('base64')
  // Over the input, since other users can read command lines.
  if (mac)
    await runProgram('security', ['-i'], {
      input: `add-generic-password -U -s ${ENTRY} -a key -w ${fresh}\n`,
      timeout: timeout(),
    })
  else
    await runProgram('secret-tool', ['store', `--label=${ENTRY}`, 'application', ENTRY], {
      input: fresh,
      timeout: timeout(),
    })
  return read()
}
