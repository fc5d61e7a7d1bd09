import {
  BrushCleaning,
  ChevronDown,
  ChevronRight,
  ChevronsDownUp,
  ChevronsUpDown,
  Eye,
  EyeOff,
  Lock,
  LockOpen,
  type LucideIcon,
  Trash2,
  Type,
  Volume2,
  VolumeX,
} from 'lucide-react'
import { memo, type ReactNode } from 'react'
import type { MixTrack } from '../../../common/records/mix-project'
import { useI18n } from '../../i18n/locale'
import type { I18nKey } from '../../i18n/translate'
import { clearComposite } from '../../model/commands/delete'
import { deleteTrack } from '../../model/commands/delete-track'
import { showTextGroup } from '../../model/commands/selection'
import { setCompositeCollapsed, type TrackFlag, toggleTrackFlag } from '../../model/commands/track-flags'
import {
  canDeleteTrack,
  isCompositeHeader,
  isCompositeLane,
  isFreeTextTrack,
  isSubtitleLane,
} from '../../model/document/track-rules'
import { clearEditTrack } from '../../model/edit-track/fill'
import { textGroupIdOf } from '../../model/tracks/text-groups'
import { classNames } from '../../ui/kit/class-names'
import { TextOffIcon } from '../../ui/kit/own-icons'
import type { Editor } from '../state/editor'
import './track-heads.css'

export interface TrackHeadProps {
  editor: Editor
  track: MixTrack
  top: number
  height: number
  name: string
  /** What it holds is on show, or selected. */
  isOn: boolean
  /** Free texts: whether it stands for its group, and whether the other groups are folded. */
  group?: 'head' | 'child' | 'folded'
  folds?: 'open' | 'closed'
}

interface SwitchProps {
  label: I18nKey
  icon: LucideIcon | typeof TextOffIcon
  isSet?: boolean
  onClick: () => void
}

function Switch({ label, icon: Icon, isSet = false, onClick }: SwitchProps) {
  const { t } = useI18n()
  return (
    <button
      type="button"
      className={classNames('timeline-head__switch', isSet && 'is-set')}
      aria-label={t(label)}
      aria-pressed={isSet}
      data-instant-tip={t(label)}
      data-instant-tip-side="top"
      onClick={onClick}
    >
      <Icon className="i i-14" />
    </button>
  )
}

interface FlagLook {
  isSet: (track: MixTrack) => boolean
  /** What a click does, and the icon of the present state. */
  off: [I18nKey, SwitchProps['icon']]
  on: [I18nKey, SwitchProps['icon']]
}

const FLAGS: Record<TrackFlag, FlagLook> = {
  textHidden: {
    isSet: (track) => !!track.textHidden,
    off: ['trackHeader.hideText', Type],
    on: ['trackHeader.showText', TextOffIcon],
  },
  visible: {
    isSet: (track) => !track.visible,
    off: ['trackHeader.hideTrack', Eye],
    on: ['trackHeader.showTrack', EyeOff],
  },
  muted: { isSet: (track) => track.muted, off: ['trackHeader.mute', Volume2], on: ['trackHeader.unmute', VolumeX] },
  locked: { isSet: (track) => track.locked, off: ['trackHeader.lock', LockOpen], on: ['trackHeader.unlock', Lock] },
}

function flagsOf(track: MixTrack, group: TrackHeadProps['group']): readonly TrackFlag[] {
  if (track.acceptsDrop || group === 'folded') return []
  if (track.kind === 'storyboard') return ['locked']
  if (isSubtitleLane(track) || group === 'head') return ['textHidden', 'visible', 'locked']
  return track.kind === 'text' || track.kind === 'sticker' ? ['visible', 'locked'] : ['visible', 'muted', 'locked']
}

/** Colours of the rows; the edit track and the composite group hold clips of several kinds. */
function colorOf(track: MixTrack): string {
  if (track.kind === 'edit' || isCompositeHeader(track)) return 'group'
  if (track.kind === 'storyboard') return 'slot'
  if (track.kind === 'bgm') return 'music'
  return isSubtitleLane(track) ? 'subtitle' : track.kind
}

/** Names give way to the switches; those that are set stay when the pointer leaves. */
export const TrackHead = memo(function TrackHead(props: TrackHeadProps) {
  const { editor, track, top, height, name, isOn, group, folds } = props
  const choosesGroup = isFreeTextTrack(track) && group !== undefined && group !== 'child'
  const chooseGroup = () =>
    editor.set({ ...editor.state, project: showTextGroup(editor.project, textGroupIdOf(track)) })
  const { t } = useI18n()
  return (
    <div
      className={classNames(
        `timeline-head timeline-head--${colorOf(track)}`,
        isOn && 'is-on',
        (!track.visible || track.locked) && 'is-off',
        (group === 'child' || isCompositeLane(track)) && 'is-child',
      )}
      style={{ top, height }}
    >
      {isCompositeHeader(track) && <CompositeFold editor={editor} isFolded={!!track.compositeCollapsed} />}
      {choosesGroup ? (
        <button
          type="button"
          className="timeline-head__name cut"
          title={t('trackHeader.selectTextGroup')}
          onClick={chooseGroup}
        >
          {name}
        </button>
      ) : (
        <span className="timeline-head__name cut" title={name}>
          {name}
        </span>
      )}
      <Switches {...{ editor, track, group }} />
      {folds && (
        <Switch
          isSet
          label={folds === 'open' ? 'trackHeader.collapseTextGroups' : 'trackHeader.expandTextGroups'}
          icon={folds === 'open' ? ChevronsDownUp : ChevronsUpDown}
          onClick={() => editor.edit((project) => ({ ...project, textGroupsCollapsed: folds === 'open' }))}
        />
      )}
    </div>
  )
})

function CompositeFold({ editor, isFolded }: { editor: Editor; isFolded: boolean }) {
  return (
    <Switch
      isSet
      label={isFolded ? 'trackHeader.expandComposite' : 'trackHeader.collapseComposite'}
      icon={isFolded ? ChevronRight : ChevronDown}
      onClick={() => editor.edit((project) => setCompositeCollapsed(project, !isFolded))}
    />
  )
}

function Switches({ editor, track, group }: Pick<TrackHeadProps, 'editor' | 'track' | 'group'>): ReactNode {
  const clear = isCompositeHeader(track) ? clearComposite : track.kind === 'edit' ? clearEditTrack : undefined
  const change = (label: I18nKey, icon: LucideIcon, command: Parameters<Editor['edit']>[0]) => (
    <Switch
      label={label}
      icon={icon}
      onClick={() => {
        if (!editor.edit(command) && track.locked) editor.say('timeline.refusal.locked')
      }}
    />
  )
  return (
    <>
      {flagsOf(track, group).map((flag) => {
        const isSet = FLAGS[flag].isSet(track)
        const [usual, icon] = FLAGS[flag][isSet ? 'on' : 'off']
        const ofVoice = isSet ? 'trackHeader.showVoiceText' : 'trackHeader.hideVoiceText'
        const label = flag === 'textHidden' && isSubtitleLane(track) ? ofVoice : usual
        const toggle = () => editor.edit((project) => toggleTrackFlag(project, track.id, flag))
        return <Switch key={flag} label={label} icon={icon} isSet={isSet} onClick={toggle} />
      })}
      {clear &&
        change(track.kind === 'edit' ? 'trackHeader.clearEdit' : 'trackHeader.clearComposite', BrushCleaning, clear)}
      {canDeleteTrack(track) &&
        group !== 'child' &&
        group !== 'folded' &&
        track.voiceLane !== 'subtitle' &&
        (track.clips.length > 0 || group === 'head') &&
        change('trackHeader.deleteTrackTip', Trash2, (project) => deleteTrack(project, track.id))}
    </>
  )
}
