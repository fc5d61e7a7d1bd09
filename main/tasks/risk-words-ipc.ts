import { objects } from '../../bridge/objects'
import { requestList } from '../core/backend-client'
import { handle } from '../core/channels'
import { RISK_WORDS_API } from './paths'

const { riskWords } = objects

export function registerRiskWordIpc(): void {
  handle(riskWords.listItems, () => requestList(RISK_WORDS_API.items))
  handle(riskWords.listPairs, () => requestList(RISK_WORDS_API.pairs))
  handle(riskWords.listWords, () => requestList(RISK_WORDS_API.words))
}
