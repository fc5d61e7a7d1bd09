/** `QUORIX_DATA_DIR`, else the usual place of the system. */
export function dataFolder(): string
