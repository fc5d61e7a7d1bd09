import { Download } from 'lucide-react'
import type { ReactNode } from 'react'

const CLASS = 'home-inspire__side-icon'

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

export const SideDownloadIcon = () => <Download className={CLASS} size={20} strokeWidth={1.8} />
