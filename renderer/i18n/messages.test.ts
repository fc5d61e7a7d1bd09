/// <reference types="vite/client" />
import { expect, test } from 'vitest'
import { isInfrastructureErrorMessage } from '../../common/errors'
import { guessTone } from '../ui/toast/toast-rules'
import { EN_MESSAGES } from './en/messages'
import { ZH_MESSAGES } from './zh/messages'

const chinese = new Map(Object.entries(ZH_MESSAGES))
const english = new Map(Object.entries(EN_MESSAGES))
const placeholders = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort()

test('English has every text but those the cloud drive shows in Chinese', () => {
  expect([...chinese.keys()].filter((key) => !english.has(key)).sort()).toEqual([
    'mixCloud.date.end',
    'mixCloud.date.start',
    'mixCloud.folder',
    'mixCloud.group.earlier',
    'mixCloud.group.today',
    'mixCloud.group.yesterday',
    'mixCloud.moveToRecycle',
    'mixCloud.sidebar.createdByMe',
    'mixCloud.toast.deletedToRecycle',
    'mixCloud.toast.dropMoveBlocked',
    'mixCloud.view.grid',
    'mixCloud.view.list',
  ])
  expect([...english.keys()].filter((key) => !chinese.has(key))).toEqual([])
})

test('no area defines a key of another one', () => {
  const files = import.meta.glob<Record<string, Record<string, string>>>('./zh/!(messages).ts', { eager: true })
  const keys = Object.values(files).flatMap((file) => Object.values(file).flatMap((area) => Object.keys(area)))
  expect(keys.length).toBe(chinese.size)
})

test('both languages fill the same placeholders', () => {
  const different = [...english].filter(
    ([key, text]) => placeholders(text).join() !== placeholders(chinese.get(key) ?? '').join(),
  )
  expect(different).toEqual([])
})

test('texts are written out: not empty, no stray braces, no Chinese in English', () => {
  const faulty = (text: string) => text.trim() === '' || /[{}]/.test(text.replace(/\{\w+\}/g, ''))
  expect([...chinese].filter(([key, text]) => faulty(text) || text === key)).toEqual([])
  expect(
    [...english].filter(([, text]) => faulty(text) || /[\u3000-\u9fff\uff01-\uff09\uff0c-\uff1f]/.test(text)),
  ).toEqual([])
})

test('toasts keep their words and, in both languages, their tone of failure', () => {
  const toasts = [...english].filter(([key]) => /\.(toast|err)\./.test(key))
  expect(toasts.filter(([key, text]) => [text, chinese.get(key) ?? ''].some(isInfrastructureErrorMessage))).toEqual([])
  const calm = toasts.filter(
    ([key, text]) => guessTone(chinese.get(key) ?? '') === 'error' && guessTone(text) !== 'error',
  )
  expect(calm.map(([key]) => key)).toEqual(['easyMix.toast.someSkipped'])
})
