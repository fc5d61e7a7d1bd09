import type { ShotReply } from '../../../common/records/remix'
import { translate } from '../../i18n/translate'
import { Store } from '../../ui/store'
import type { WorkbenchValue } from '../../workbench/workbench-context'

export interface AiChatMessage {
  role: 'user' | 'assistant'
  content: string
  /** The rewritten shots of a reply. */
  shots?: readonly ShotReply[]
  /** A reply that is still to come, one that failed, or a tip that soon goes again. */
  state?: 'pending' | 'failed' | 'tip'
}

/** Indices of shots. */
export type ShotSet = ReadonlySet<number>

export interface EditorSessionState {
  pane: 'table' | 'script'
  /** Empty where a row has no name of its own. */
  shotNames: readonly string[]
  sceneNotes: readonly string[]
  /** What stands in the chat's field. */
  draft: string
  /** How the draft names the ticked shots; empty until a template puts it there. */
  reference: string
  /** The shots that the chat gets. */
  ticked: ShotSet
  messages: readonly AiChatMessage[]
  /** When the conversation began; empty before. */
  chatStart: string
  isSending: boolean
}

export type EditorSession = Store<EditorSessionState>

const sessions = new WeakMap<object, EditorSession>()

/**
 * What belongs to the script beside its lines. It lives as long as they do, so that a look at another page loses
 * nothing; a new login and a newly read script begin anew.
 */
export function sessionOf({ lastResult, addScriptRow, scriptRows }: WorkbenchValue): EditorSession {
  // The function is made once for each login.
  const script = lastResult ?? addScriptRow
  const known = sessions.get(script)
  if (known) return known
  const session: EditorSession = new Store<EditorSessionState>({
    pane: 'table',
    shotNames: [],
    sceneNotes: [],
    draft: '',
    reference: '',
    ticked: new Set(Array(shownRowCount(scriptRows)).keys()),
    messages: [],
    chatStart: '',
    isSending: false,
  })
  sessions.set(script, session)
  return session
}

const FEWEST_ROWS = 3
export const shownRowCount = (scriptRows: readonly string[]): number => Math.max(scriptRows.length, FEWEST_ROWS)

export const shotNameOf = (shotNames: readonly string[], row: number): string =>
  shotNames[row] || translate('batchRewrite.shotIndex', { index: row + 1 })

/** The list with one text changed, made longer where it has to be. */
export const withText = (texts: readonly string[], row: number, text: string): string[] =>
  Array.from({ length: Math.max(texts.length, row + 1) }, (_, index) => (index === row ? text : (texts[index] ?? '')))
