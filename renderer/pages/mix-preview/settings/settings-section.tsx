/*
 * Puts a heading and an optional description above the content of a section; an absent or empty
 * description leaves no paragraph behind.
 */
import type { ReactNode } from 'react'
import './settings-section.css'

export interface SettingsSectionProps {
  title: string
  description?: string
  children: ReactNode
}

export const SettingsSection = ({ title, description, children }: SettingsSectionProps) => (
  <section className="mix-settings-section">
    <h4>{title}</h4>
    {description && <p>{description}</p>}
    {children}
  </section>
)
