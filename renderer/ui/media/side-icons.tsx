/*
 * Supplies three small icons that share one class, size and line width, two drawn here and one
 * taken from lucide.
 */
import { Download } from 'lucide-react'
import type { ReactNode } from 'react'

const CLASS = 'home-inspire__side-icon'

/**
 * The lines take the text colour of their surroundings, and the drawing is hidden from screen
 * readers, so the button around it needs its own name.
 */
const drawing = (paths: ReactNode) => (
  <svg
    className={CLASS}
    viewBox="0 0 24 24"
    width="20"
    height="20"
    fill="none"
    stroke="currentColor"
    strokeWidth="1.8"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
  >
    {paths}
  </svg>
)

export const PlayPlusIcon = () =>
  drawing(
    <>
      <path d="M20.8 12.9A8.9 8.9 0 1 0 12.9 20.8" />
      <path d="M10 8.6v6.8l5.4-3.4z" />
      <path d="M18.5 16v5M16 18.5h5" />
    </>,
  )

export const CopyIcon = () =>
  drawing(
    <>
      <rect x="9" y="9" width="11.5" height="11.5" rx="2.5" />
      <path d="M5.5 15A2 2 0 0 1 3.5 13V5.5a2 2 0 0 1 2-2H13a2 2 0 0 1 2 2" />
    </>,
  )

export const SideDownloadIcon = () => <Download className={CLASS} size={20} strokeWidth={1.8} />
