import { LayoutTemplate, PenLine } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import { Button } from '../../../../ui/kit/button'
import { classNames } from '../../../../ui/kit/class-names'
import mascot from './ai-assistant-mascot-new.png'
import './chat-body.css'
import { ChatList, type ChatListProps } from './chat-list'

export type AssistantSheet = 'template' | 'rewrite'

const ASSISTANT_FEATURES = [
  {
    sheet: 'template',
    Icon: LayoutTemplate,
    title: 'scriptAssistant.template',
    hint: 'scriptAssistant.templateHint',
  },
  { sheet: 'rewrite', Icon: PenLine, title: 'scriptAssistant.rewrite', hint: 'scriptAssistant.rewriteHint' },
] as const satisfies readonly { sheet: AssistantSheet; Icon: unknown; title: I18nKey; hint: I18nKey }[]

const STARTERS = [
  'scriptAssistant.starterSales',
  'scriptAssistant.starterRewrite',
  'scriptAssistant.starterShots',
  'scriptAssistant.starterRhythm',
] as const satisfies readonly I18nKey[]

/** So near to its end somebody reads the newest words. */
const NEAR_END = 48

interface ChatBodyProps extends ChatListProps {
  sheet?: AssistantSheet
  onOpenSheet: (sheet: AssistantSheet) => void
  /** With a question that still can be changed. */
  onStart: (question: string) => void
}

export function ChatBody({ sheet, onOpenSheet, onStart, ...chat }: ChatBodyProps) {
  const { messages, thinking, streaming } = chat
  const { t } = useI18n()
  const body = useRef<HTMLDivElement>(null)
  const cards = useRef<HTMLDivElement>(null)
  const [areCardsGone, setCardsGone] = useState(false)
  const isAtEnd = useRef(true)
  const follow = () => {
    const { current } = body
    if (!current || !cards.current) return
    isAtEnd.current = current.scrollHeight - current.scrollTop - current.clientHeight < NEAR_END
    setCardsGone(cards.current.getBoundingClientRect().top <= current.getBoundingClientRect().top + 4)
  }

  const shownCount = useRef(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the flags bring and take what stands below and above the messages
  useLayoutEffect(() => {
    const isNew = messages.length !== shownCount.current
    shownCount.current = messages.length
    // Whoever reads further up while an answer comes in stays there.
    if (messages.length && (isNew || isAtEnd.current)) body.current?.scrollTo({ top: body.current.scrollHeight })
  }, [messages, thinking, streaming, areCardsGone])

  return (
    <>
      {areCardsGone && (
        <nav className="script-chat__bar">
          {ASSISTANT_FEATURES.map(({ sheet: name, Icon, title }) => (
            <Button key={name} variant="secondary" size="sm" onClick={() => onOpenSheet(name)}>
              <Icon className="i i-14" />
              {t(title)}
            </Button>
          ))}
        </nav>
      )}
      <div ref={body} className="script-chat scroll" onScroll={follow}>
        <h3>{t('scriptAssistant.welcome')}</h3>
        <p className="script-chat__hint">{t('scriptAssistant.welcomeHint')}</p>
        <div ref={cards} className="script-chat__features">
          {ASSISTANT_FEATURES.map(({ sheet: name, Icon, title, hint }) => (
            <button
              key={name}
              type="button"
              className={classNames(sheet === name && 'is-active')}
              onClick={() => onOpenSheet(name)}
            >
              <Icon className="i i-20" />
              <b>{t(title)}</b>
              <small>{t(hint)}</small>
            </button>
          ))}
        </div>
        {messages.length || thinking ? <ChatList {...chat} /> : <ChatStart onStart={onStart} />}
      </div>
    </>
  )
}

function ChatStart({ onStart }: Pick<ChatBodyProps, 'onStart'>) {
  const { t } = useI18n()
  return (
    <div className="script-chat__start">
      <img src={mascot} alt="" width={112} height={112} draggable={false} />
      <h3>{t('scriptAssistant.emptyTitle')}</h3>
      <p className="script-chat__hint">{t('scriptAssistant.emptyHint')}</p>
      <p className="script-chat__hint script-chat__starters-label">{t('scriptAssistant.startersLabel')}</p>
      {STARTERS.map((starter) => (
        <button key={starter} type="button" className="script-chat__starter" onClick={() => onStart(t(starter))}>
          {t(starter)}
        </button>
      ))}
    </div>
  )
}
