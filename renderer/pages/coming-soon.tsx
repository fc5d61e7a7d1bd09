/*
 * Renders a placeholder page from its props alone: a title as the heading, a translated hint if
 * there is one, a fixed tag, and below it what the caller passes as children.
 */
import type { ReactNode } from 'react'
import { useI18n } from '../i18n/locale'
import type { I18nKey } from '../i18n/translate'
import { EmptyState } from '../ui/kit/states'
import './coming-soon.css'

/**
 * Narrows the translation keys to those of the form `home.feature.<name>.desc`, so a key of
 * another form does not compile here.
 */
export type Purpose = Extract<I18nKey, `home.feature.${string}.desc`>

interface ComingSoonProps {
  title: string
  /** What the page will be for. */
  purpose?: Purpose
  children?: ReactNode
}

/** Stands where a page is still being made. */
export function ComingSoon({ title, purpose, children }: ComingSoonProps) {
  const { t } = useI18n()
  return (
    <section className="coming-soon">
      <EmptyState title={<h1>{title}</h1>} hint={purpose && t(purpose)}>
        <span className="tag">{t('emptyState.create')}</span>
        {children}
      </EmptyState>
    </section>
  )
}
