/**
 * A business failure whose text the user reads as it stands.
 * Codes 401 and 403 end the caller's login, so a missing right has a code of its own.
 */
export class Refusal extends Error {
  readonly code: number
  constructor(code: number, message: string) {
    super(message)
    this.code = code
  }
}

export const badArgument = (message = '参数错误') => new Refusal(400, message)
export const missing = (message: string) => new Refusal(404, message)
export const notNow = (message: string) => new Refusal(409, message)
export const notAllowed = (message: string) => new Refusal(430, message)
export const loggedOut = () => new Refusal(401, '登录已失效，请重新登录')
