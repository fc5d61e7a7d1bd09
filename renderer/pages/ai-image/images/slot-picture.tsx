import type { ReactNode } from 'react'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import type { AiImageInput } from './ai-image-input'

/** A picture that cannot be shown leaves its place empty. */
export const SlotPicture = ({ image, children }: { image: AiImageInput; children?: ReactNode }) => (
  <span className="ai-slot__box">
    {image.previewUrl && (
      <img
        key={image.previewUrl}
        src={image.previewUrl}
        alt=""
        draggable={false}
        onError={(event) => {
          event.currentTarget.hidden = true
        }}
      />
    )}
    {image.uploading && (
      <span className="ai-slot__busy">
        <DotsSpinner />
      </span>
    )}
    {children}
  </span>
)
