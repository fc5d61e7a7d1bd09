/*
 * Lists the shots with a checkbox each and one above for all of them. It holds no ticks itself:
 * every click hands a whole new set to onTick, and the pointer events go to whoever opens and
 * closes it.
 */
import type { Ref } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Checkbox } from '../../../ui/kit/choices'
import type { ShotSet } from '../editor-session'
import './shot-picker.css'

interface ShotPickerProps {
  ref: Ref<HTMLDivElement>
  shotNames: readonly string[]
  ticked: ShotSet
  onTick: (ticked: ShotSet) => void
  onEnter: () => void
  onLeave: () => void
}

/** Chooses the shots that take part in a rewrite. */
export function ShotPicker({ ref, shotNames, ticked, onTick, onEnter, onLeave }: ShotPickerProps) {
  const { t } = useI18n()
  // Ticks at places without a shot do not count. With three shots, 0 leaves the upper box empty, 2
  // makes it mixed and 3 ticks it.
  const count = shotNames.filter((_name, index) => ticked.has(index)).length
  const toggle = (index: number) => {
    const next = new Set(ticked)
    // delete returns false if the index was not there, and then it is added. The copy keeps the
    // caller's set unchanged.
    if (!next.delete(index)) next.add(index)
    onTick(next)
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps itself open, and the focus where it is
    <div
      ref={ref}
      className="pop ai-shots scroll"
      data-ref-panel=""
      onMouseEnter={onEnter}
      onMouseLeave={onLeave}
      onMouseDown={(event) => event.preventDefault()}
    >
      <Checkbox
        checked={count > 0 && (count === shotNames.length || 'mixed')}
        onCheckedChange={(all) => onTick(new Set(all ? shotNames.keys() : []))}
      >
        {t('batchPreview.selectAll')}
      </Checkbox>
      <hr />
      {shotNames.map((name, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: shots are known by their place
        <Checkbox key={index} checked={ticked.has(index)} onCheckedChange={() => toggle(index)}>
          <span className="cut">{name}</span>
        </Checkbox>
      ))}
    </div>
  )
}
