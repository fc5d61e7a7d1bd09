import { useMemo } from 'react'
import type { EasyMixBgm, EasyMixClonedVoice } from '../document/records'
import type { EasyMixChoices } from '../saving/choices'
import type { OpenTask } from '../saving/open-task'

const withId = <Id>(ids: readonly Id[], id: Id): readonly Id[] => (ids.includes(id) ? ids : [...ids, id])
const withoutId = <Id>(ids: readonly Id[], id: Id): readonly Id[] => ids.filter((known) => known !== id)

/** Choosing voices and music for the task. */
export function useAudioChoices(task: OpenTask | undefined) {
  return useMemo(() => {
    const change = (changes: (choices: EasyMixChoices) => Partial<EasyMixChoices>) =>
      task?.changeChoices((choices) => ({ ...choices, ...changes(choices) }))
    return {
      chooseVoice: (voiceId: number, isChosen: boolean) =>
        change(({ selectedVoiceIds }) => ({
          selectedVoiceIds: (isChosen ? withId : withoutId)(selectedVoiceIds, voiceId),
        })),
      chooseClone: (id: string, isChosen: boolean) =>
        change(({ selectedCloneVoiceIds }) => ({
          selectedCloneVoiceIds: (isChosen ? withId : withoutId)(selectedCloneVoiceIds, id),
        })),
      addClone: (voice: EasyMixClonedVoice) =>
        change(({ clonedVoices, selectedCloneVoiceIds }) => ({
          clonedVoices: [voice, ...clonedVoices.filter(({ id }) => id !== voice.id)],
          selectedCloneVoiceIds: withId(selectedCloneVoiceIds, voice.id),
        })),
      addBgm: (bgm: EasyMixBgm) =>
        change(({ selectedBgmIds, selectedBgmById }) => ({
          selectedBgmIds: withId(selectedBgmIds, bgm.id),
          selectedBgmById: { ...selectedBgmById, [bgm.id]: { ...bgm, source: bgm.source ?? 'catalog' } },
        })),
      removeBgm: (id: string) =>
        change(({ selectedBgmIds, selectedBgmById }) => {
          const { [id]: _removed, ...rest } = selectedBgmById
          return { selectedBgmIds: withoutId(selectedBgmIds, id), selectedBgmById: rest }
        }),
    }
  }, [task])
}

export type AudioChoices = ReturnType<typeof useAudioChoices>
