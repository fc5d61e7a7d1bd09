import type { AiImageCategory } from './codes'

/** What a form wants sent, held back until the page knows for which project. */
export interface AiImageSubmitRequest {
  genType: AiImageCategory
  submit: (projectId: number) => unknown
}

export interface AiImageFormProps {
  onRequestSubmit: (request: AiImageSubmitRequest) => void
  /** New tasks exist. */
  onCreated: () => void
}
