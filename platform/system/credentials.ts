import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { Credentials } from '../desktop'
import { credentialKey } from './credential-key'

const CIPHER = 'aes-256-gcm'
const NONCE_LENGTH = 12
const TAG_LENGTH = 16

/** Base64 of nonce, tag and ciphertext. */
function seal(key: Buffer, text: string): string {
  const nonce = randomBytes(NONCE_LENGTH)
  const cipher = createCipheriv(CIPHER, key, nonce)
  const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return Buffer.concat([nonce, cipher.getAuthTag(), body]).toString('base64')
}

function unseal(key: Buffer, sealed: string): string {
  const bytes = Buffer.from(sealed, 'base64')
  const bodyStart = NONCE_LENGTH + TAG_LENGTH
  const decipher = createDecipheriv(CIPHER, key, bytes.subarray(0, NONCE_LENGTH), { authTagLength: TAG_LENGTH })
  decipher.setAuthTag(bytes.subarray(NONCE_LENGTH, bodyStart))
  return Buffer.concat([decipher.update(bytes.subarray(bodyStart)), decipher.final()]).toString('utf8')
}

/** Encrypts with a key that the system keeps for the user. */
export function createCredentials(dataFolder: string): Credentials {
  let key: Promise<Buffer> | undefined
  const loadKey = () => {
    key ??= credentialKey(dataFolder).catch((error) => {
      key = undefined
      throw error
    })
    return key
  }
  return {
    protect: async (text) => seal(await loadKey(), text),
    unprotect: async (protectedText) => unseal(await loadKey(), protectedText),
  }
}
