import { useI18n } from '../../i18n/locale'
import './legal-document.css'
import { PRIVACY_POLICY_ENGLISH, PRIVACY_POLICY_TEXT } from './privacy-policy'
import { USER_AGREEMENT_ENGLISH, USER_AGREEMENT_TEXT } from './user-agreement'

const DOCUMENTS = {
  userAgreement: { 'zh-CN': USER_AGREEMENT_TEXT, 'en-US': USER_AGREEMENT_ENGLISH },
  privacyPolicy: { 'zh-CN': PRIVACY_POLICY_TEXT, 'en-US': PRIVACY_POLICY_ENGLISH },
}
export type LegalDocumentName = keyof typeof DOCUMENTS

/** A chapter is its title, then numbered clauses. */
const CHAPTER = /^(.+)\n(?=\d+\.\d)/

export function LegalDocument({ name }: { name: LegalDocumentName }) {
  const { locale } = useI18n()
  return (
    <div className="legal-document">
      {DOCUMENTS[name][locale].split('\n\n').map((block) => {
        const [, title] = CHAPTER.exec(block) ?? []
        return (
          <section key={block}>
            {title && <h3>{title}</h3>}
            {block.replace(CHAPTER, '')}
          </section>
        )
      })}
    </div>
  )
}
