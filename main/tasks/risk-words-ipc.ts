import { objects } from '../../bridge/objects'
import { requestJson } from '../core/backend-client'
import { handle } from '../core/channels'
import { RISK_WORDS_API } from './paths'

const { riskWords } = objects

export function registerRiskWordIpc(): void {
  handle(riskWords.listItems, () => requestJson(RISK_WORDS_API.items))
  handle(riskWords.listPairs, () => requestJson(RISK_WORDS_API.pairs))
  handle(riskWords.listWords, () => requestJson(RISK_WORDS_API.words))
}
