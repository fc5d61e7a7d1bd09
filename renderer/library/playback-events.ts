/** Sent on the window before a piece of music is tried out: the timeline's preview falls silent. */
export const MUSIC_PREVIEW_START_EVENT = 'quorix:music-preview-start'
/** Sent on the window before the timeline plays: every audition falls silent. */
export const TIMELINE_PLAYBACK_START_EVENT = 'quorix:timeline-playback-start'
