import { plain } from './member'

export const riskWords = {
  listItems: plain<() => { id: number; word: string; suggestion: string; platform: string }[]>('riskWords:listItems'),
  listPairs: plain<() => { word: string; suggestion: string }[]>('riskWords:listPairs'),
  listWords: plain<() => string[]>('riskWords:listWords'),
}
