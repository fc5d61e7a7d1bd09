// Each page is fetched when it is first needed, so that the login page does not wait for them.
import { PageSource } from '../../shell/fetched-page'

export const homeWorkbenchPage = new PageSource(
  async () => (await import('../../pages/home/home-workbench-page')).HomeWorkbenchPage,
)
export const aiEditorPage = new PageSource(
  async () => (await import('../../pages/ai-editor/ai-editor-page')).AiEditorPage,
)
export const easyMixPage = new PageSource(async () => (await import('../../pages/easy-mix/easy-mix-page')).EasyMixPage)
export const easyMixPreviewPage = new PageSource(
  async () => (await import('../../pages/easy-mix-preview/easy-mix-preview-page')).EasyMixPreviewPage,
)
export const mixEditPage = new PageSource(async () => (await import('../../pages/mix-edit/mix-edit-page')).MixEditPage)
export const mixPreviewPage = new PageSource(
  async () => (await import('../../pages/mix-preview/mix-preview-page')).MixPreviewPage,
)
