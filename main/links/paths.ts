const WATERMARK = '/api/watermark'

export const WATERMARK_API = {
  newTask: `${WATERMARK}/task`,
  task: (id: string) => `${WATERMARK}/task/${encodeURIComponent(id)}`,
}
