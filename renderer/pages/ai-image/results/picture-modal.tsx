import type { ReactNode } from 'react'
import { Modal } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import './picture-modal.css'

export interface PictureModalProps {
  title: string
  width: string
  children: ReactNode
  footer?: ReactNode
  onClose: () => void
}

/** A dialog around pictures. */
export function PictureModal({ title, width, children, footer, onClose }: PictureModalProps) {
  useEscape(onClose)
  return (
    <Modal open title={title} width={width} footer={footer} onClose={onClose}>
      {children}
    </Modal>
  )
}

export interface FramedPictureProps {
  url: string | undefined
  /** Shown in place of a picture that there is not. */
  missing?: string
  label?: string
  className?: string
}

/** The whole picture on a quiet ground, whatever its shape. */
export const FramedPicture = ({ url, missing, label, className = '' }: FramedPictureProps) => (
  <figure className={`framed-picture ${className}`}>
    {label && <figcaption>{label}</figcaption>}
    <div>
      {url ? (
        <img
          key={url}
          src={url}
          alt={label ?? ''}
          draggable={false}
          onError={(event) => {
            event.currentTarget.hidden = true
          }}
        />
      ) : (
        missing
      )}
    </div>
  </figure>
)
