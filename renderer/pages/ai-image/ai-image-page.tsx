import { useContext, useEffect, useState } from 'react'
import type { ImageGenTask } from '../../../common/records/image-gen'
import { AuthContext } from '../../account/auth-provider'
import { useI18n } from '../../i18n/locale'
import type { I18nKey } from '../../i18n/translate'
import { TargetProjectDialog } from '../../library/asset-picker/target-project-dialog'
import { PageLoading } from '../../ui/kit/page-loading'
import { ErrorState } from '../../ui/kit/states'
import { useToast } from '../../ui/toast/toast'
import { WorkbenchPageLayout } from '../../workbench/page-layout/workbench-page-layout'
import './ai-image-page.css'
import type { AiImageCategory } from './codes'
import { ExampleButton } from './example-button'
import { DetailPageForm } from './forms/detail-page-form'
import { HotCoverForm } from './forms/hot-cover-form'
import { ProductSetForm } from './forms/product-set-form'
import { ReplaceResultGallery } from './gallery/replace-result-gallery'
import { AiImageHistory } from './history/ai-image-history'
import { keepFormsFor } from './kept-forms'
import { ImageReplaceForm } from './replace/image-replace-form'
import { reuseTasks, writePrompt } from './reuse-tasks'
import type { AiImageSubmitRequest } from './submit-request'
import { useGenerationOptions } from './use-generation-options'

export interface AiImagePageProps {
  initialCategory?: AiImageCategory
  titleKey?: I18nKey
}

const PRODUCT_FORMS = { 1: HotCoverForm, 2: ProductSetForm, 3: DetailPageForm }

export function AiImagePage({ initialCategory = 1, titleKey }: AiImagePageProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const userId = useContext(AuthContext)?.session?.userId
  // Before the forms are drawn: nobody sees what somebody else put into them.
  useState(() => keepFormsFor(userId))
  const [category, setCategory] = useState(initialCategory)
  useEffect(() => setCategory(initialCategory), [initialCategory])
  const { options, error, load } = useGenerationOptions()
  const [refreshKey, setRefreshKey] = useState(0)
  const [request, setRequest] = useState<AiImageSubmitRequest>()

  const refresh = () => {
    setRefreshKey((key) => key + 1)
    void load()
  }
  const reuse = (tasks: readonly ImageGenTask[]) => {
    const filled = reuseTasks(tasks)
    if (typeof filled === 'object') return toast(t(filled.refusal), { tone: 'error' })
    setCategory(filled)
    toast(t('aiImage.toast.refilled'))
  }
  const takePrompt = (genType: 1 | 2 | 3) => (text: string, position: number) => {
    const product = writePrompt(genType, text, position)
    if (product === undefined) toast(t('aiImage.err.noProduct'), { tone: 'error' })
    else toast(product ? t('aiImage.toast.promptUsedFor', { n: product }) : t('aiImage.toast.promptUsed'))
  }

  const common = { refreshKey, onRequestSubmit: setRequest, example: <ExampleButton category={category} /> }
  const content = () => {
    if (category === 4)
      return (
        <>
          <ImageReplaceForm options={options} onRequestSubmit={setRequest} onCreated={refresh} />
          <ReplaceResultGallery {...common} onReuse={(task) => reuse([task])} onRefresh={refresh} />
        </>
      )
    const Form = PRODUCT_FORMS[category]
    return (
      <>
        <Form onRequestSubmit={setRequest} onCreated={refresh} />
        <AiImageHistory
          key={category}
          {...common}
          genType={category}
          onReuse={reuse}
          onUsePrompt={takePrompt(category)}
          onTextEdited={refresh}
        />
      </>
    )
  }
  return (
    <WorkbenchPageLayout title={titleKey && t(titleKey)} data-testid="ai-image-page-layout">
      {!options && (error ? <ErrorState className="page-message" message={error} onRetry={load} /> : <PageLoading />)}
      {/* Drawn unseen, so that the results load at the same time as the options. */}
      <div className="ai-image" hidden={!options}>
        {content()}
      </div>
      {request && (
        <TargetProjectDialog
          projectKey={`ai-image:${request.genType}`}
          confirmLabel={t('aiImage.confirm.start')}
          onClose={() => setRequest(undefined)}
          onConfirm={(projectId) => void request.submit(projectId)}
        />
      )}
    </WorkbenchPageLayout>
  )
}
