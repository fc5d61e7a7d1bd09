import type { ComponentProps } from 'react'

/** Its two posts take the text colour, the playhead between them stays cyan. */
export function Logo(props: ComponentProps<'svg'>) {
  return (
    <svg viewBox="0 0 24 24" width="24" height="24" aria-hidden="true" {...props}>
      <rect x="2.5" y="3.5" width="5" height="17" rx="1.4" fill="currentColor" />
      <rect x="16.5" y="3.5" width="5" height="17" rx="1.4" fill="currentColor" />
      <path
        d="M9.1 3.5h2.7c.6 0 1 .3 1.2.8l2.6 14.7c.1.8-.4 1.5-1.2 1.5h-1.8c-.6 0-1-.3-1.2-.8L8.5 4.6c-.1-.6.2-1.1.6-1.1Z"
        fill="var(--glow)"
      />
    </svg>
  )
}
