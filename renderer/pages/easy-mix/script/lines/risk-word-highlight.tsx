import type { ReactNode } from 'react'
import { useI18n } from '../../../../i18n/locale'
import './risk-word-highlight.css'
import { findRiskWordHits, type RiskLexiconEntry } from './risk-words'

interface RiskWordHighlightProps {
  text: string
  lexicon: readonly RiskLexiconEntry[]
  className?: string
}

const PREVIEW = { shotId: 'preview', shotIndex: 0, lineIndex: 0, idPrefix: 'preview', platform: 'highlight' }

export function RiskWordHighlight({ text, lexicon, className }: RiskWordHighlightProps) {
  const { t } = useI18n()
  if (!text) return <span className="risk-word-empty">{t('batchRewrite.noScript')}</span>
  const parts: ReactNode[] = []
  let shown = 0
  for (const { id, start, end } of findRiskWordHits(text, lexicon, PREVIEW)) {
    parts.push(
      text.slice(shown, start),
      <mark key={id} className="risk-word-mark">
        {text.slice(start, end)}
      </mark>,
    )
    shown = end
  }
  return (
    <span className={className}>
      {parts}
      {text.slice(shown)}
    </span>
  )
}
