// Everything that the page brings in lands in a folder of the chosen material project.
import type { MaterialProjectRoots } from '../../../../common/records/cloud'
import { translate } from '../../../i18n/translate'
import { ask } from './ask'
import type { ReplicateForm } from './replicate-form'

async function loadRoots(form: ReplicateForm, projectId: number): Promise<MaterialProjectRoots> {
  const roots = await ask(window.cloud.materialProjectRoots({ projectId }), 'aiFilm.err.catalogNotReady')
  form.set({ projectId })
  form.roots = roots
  return roots
}

/** Of the chosen project and no other. */
export const chosenProjectRoots = (form: ReplicateForm): Promise<MaterialProjectRoots> =>
  loadRoots(form, form.state.projectId)

/** Without a project, or when it is gone, the first one is chosen. */
export async function resolveProjectRoots(form: ReplicateForm): Promise<MaterialProjectRoots> {
  if (form.roots) return form.roots
  const { projectId } = form.state
  const known = projectId > 0 ? await window.cloud.materialProjectRoots({ projectId }) : undefined
  if (known?.ok) {
    form.roots = known.data
    return known.data
  }
  const projects = await ask(window.cloud.materialProjects(), 'aiFilm.err.loadCatalog')
  // One failed answer must not send the files into another project.
  if (known && projects.some(({ id }) => id === projectId)) throw new Error(known.error)
  const [first] = projects
  if (!first) throw new Error(translate('aiFilm.err.catalogNotReady'))
  return loadRoots(form, first.id)
}
