let stickerTrackId: string | undefined

/** The free sticker track that a material drag was last over; a drop beside every track still lands there. */
export const activeTrackDrag = (): string | undefined => stickerTrackId

export function setActiveTrackDrag(trackId: string | undefined): void {
  stickerTrackId = trackId
}
