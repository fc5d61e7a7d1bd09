/*
 * Lays out the cards for pictures, voice and music from the form's state. Choosing is passed up to
 * the page, drops go straight into the form, and clearing first asks in a dialog. Picture slots
 * hold lists of files and sound slots a single one, so the two groups are mapped separately but
 * share their handlers. What the handlers change in the form comes back through the store
 * subscription.
 */
import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { reasonOf } from '../document/ask'
import { dropOnSlot, emptySlot } from '../document/fill-slots'
import type { ReplicateForm } from '../document/replicate-form'
import { type FilledSlotKind, IMAGE_SLOTS, slotLabelKey } from '../document/slots'
import { AudioSlotPreview } from '../players/audio-slot-preview'
import musicPicture from './audio-music.svg'
import voicePicture from './audio-voice.svg'
import { SlotCard } from './slot-card'
import './slot-row.css'

interface SlotRowProps {
  form: ReplicateForm
  onChoose: (kind: FilledSlotKind) => void
}

/** Pictures, voice and music that take the place of those in the reference video. */
export function SlotRow({ form, onChoose }: SlotRowProps) {
  const { t } = useI18n()
  const { toastError } = useToast()
  const state = useStore(form.store, (now) => now)
  // The slot whose removal awaits an answer. Null means that no dialog is open, and one dialog
  // serves all cards.
  const [removing, setRemoving] = useState<FilledSlotKind | null>(null)

  // The handlers that both groups spread into their cards, bound to the kind of the slot.
  const slot = (kind: FilledSlotKind) => ({
    kind,
    onChoose: () => onChoose(kind),
    // Nothing is removed yet; this opens the dialog.
    onClear: () => setRemoving(kind),
    // The drop runs on its own, and its failure ends in a toast instead of an unhandled rejection.
    onDropData: (data: DataTransfer) =>
      void dropOnSlot(form, kind, data).catch((failure) => toastError(reasonOf(failure, 'aiFilm.err.dropFailed'))),
  })
  const { userVoice, voice, bgm, importing } = state
  // A user's own voice wins over a voice file and is brought to the same name and url shape, so
  // the cards need not tell them apart. The constant assertion keeps the kinds and text keys as
  // literal types, which the card and the translation call need.
  const sounds = [
    {
      kind: 'voice',
      sound: userVoice ? { name: userVoice.name, url: userVoice.previewAudioUrl } : voice,
      empty: 'aiFilm.slot.addVoice',
      picture: voicePicture,
    },
    { kind: 'bgm', sound: bgm, empty: 'aiFilm.slot.addBgm', picture: musicPicture },
  ] as const
  return (
    <div className="slot-row">
      {IMAGE_SLOTS.map(({ kind, field, empty, label }) => {
        // The first file stands for the whole slot, and an empty list leaves it undefined. The
        // card prefers its cover and the hover preview its full picture; each falls back to the
        // other.
        const [first] = state[field]
        // Shown as a badge from two files on.
        const count = state[field].length
        return (
          <SlotCard
            key={kind}
            {...slot(kind)}
            title={t(first ? label : empty)}
            filled={first !== undefined}
            content={
              <>
                <img className="slot__picture" src={first?.coverUrl || first?.url} alt="" draggable={false} />
                {count > 1 && <span className="tag tag--film corner corner--br">{count}</span>}
              </>
            }
            preview={
              first && (
                <div className="slot-peek">
                  <img src={first.url || first.coverUrl} alt={first.name} />
                </div>
              )
            }
          />
        )
      })}
      {sounds.map(({ kind, sound, empty, picture }) => (
        <SlotCard
          key={kind}
          {...slot(kind)}
          title={sound?.name || t(empty)}
          filled={sound !== null}
          busy={importing.includes(kind)}
          content={<img className="slot__sound" src={picture} alt="" draggable={false} />}
          preview={sound?.url && <AudioSlotPreview src={sound.url} name={sound.name} />}
        />
      ))}
      {removing && (
        <ConfirmDialog
          busy={false}
          title={t('aiFilm.remove.title')}
          confirmLabel={t('aiFilm.remove.confirm')}
          onClose={() => setRemoving(null)}
          onConfirm={() => {
            // Acts on the kind that the dialog was opened for, then closes it. Closing by other
            // means leaves the form untouched.
            emptySlot(form, removing)
            setRemoving(null)
          }}
        >
          {t('aiFilm.remove.desc', { name: t(slotLabelKey(removing)) })}
        </ConfirmDialog>
      )}
    </div>
  )
}
