/** Brings a material of the timeline into view. A new request has a new id. */
export interface MaterialFocusRequest {
  key: string
  requestId: number
  storyboardClipId: string
  materialId: string
  mediaUrl: string
}

/** A material of a variant that the user wants to change in the editor. */
export type EditMaterialRequest = Pick<MaterialFocusRequest, 'storyboardClipId' | 'materialId' | 'mediaUrl'>
