/*
 * Supplies the icons of the page designs as components, looked up by layer name. Two makers
 * produce nearly all of them: `line` wraps a Lucide icon and `drawing` wraps hand-made paths, and
 * both keep the outline equally thick on screen whatever the size. The table at the end maps names
 * to these components. Its keys must match the layer names character for character, including
 * full-width brackets, and a name that is not listed yields undefined, which the caller has to
 * handle.
 */
import {
  AudioLines,
  AudioWaveform,
  Bell,
  BookOpen,
  Bot,
  Captions,
  ChartNoAxesColumn,
  ChevronDown,
  CircleHelp,
  Clapperboard,
  Command,
  ContactRound,
  Copy,
  Crop,
  Ellipsis,
  Eye,
  FileText,
  Film,
  FlipHorizontal2,
  GalleryHorizontalEnd,
  GraduationCap,
  History,
  House,
  Image,
  Keyboard,
  LayoutDashboard,
  LayoutTemplate,
  ListChecks,
  ListMusic,
  type LucideIcon,
  Maximize,
  MessageCirclePlus,
  MessageCircleQuestionMark,
  MessageSquareText,
  Mic,
  Music,
  PenLine,
  Plus,
  Redo2,
  Repeat2,
  RotateCcw,
  RotateCw,
  ScanFace,
  ScissorsLineDashed,
  ShieldAlert,
  ShieldCheck,
  Smile,
  Sparkles,
  SquarePlay,
  SquareSplitHorizontal,
  SquareStack,
  Star,
  TextQuote,
  Trash2,
  Type,
  Undo2,
  UsersRound,
  Volume2,
  WandSparkles,
  Waypoints,
} from 'lucide-react'
import type { ComponentType, ReactNode } from 'react'
import { TransitionIcon } from '../kit/own-icons'

/**
 * Both may be left out: the icons made here then measure 18 pixels and take the text colour around
 * them.
 */
export interface DesignSvgIconProps {
  size?: number
  color?: string
}
/**
 * The one shape all icons share, so whoever looks one up need not know how it was made.
 */
export type DesignSvgIcon = ComponentType<DesignSvgIconProps>

/** Outlines are this wide at every size. */
const LINE_PX = 2.2

/**
 * `absoluteStrokeWidth` makes Lucide offset the scaling of its 24-unit box. At size 18 it draws
 * 2.2 × 24 / 18, about 2.93 units, which comes out as 2.2 pixels again.
 */
const line =
  (Icon: LucideIcon): DesignSvgIcon =>
  ({ size = 18, color = 'currentColor' }) => (
    <Icon size={size} color={color} strokeWidth={LINE_PX} absoluteStrokeWidth />
  )

/**
 * `side` is the edge of the square in which the paths are drawn, and the stroke is converted from
 * pixels into its units. A side of 12 at size 18 gives about 1.47 units, each 1.5 pixels wide, so
 * 2.2 pixels. Fill and stroke are both set on the svg and inherited, so shapes that are already
 * full outlines must switch the stroke off themselves, as the upload icon does, or they grow
 * thicker.
 */
const drawing =
  (side: number, paths: ReactNode): DesignSvgIcon =>
  ({ size = 18, color = 'currentColor' }) => (
    <svg
      width={size}
      height={size}
      viewBox={`0 0 ${side} ${side}`}
      fill={color}
      stroke={color}
      strokeWidth={(side / size) * LINE_PX}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {paths}
    </svg>
  )

/** An arrow that leaves an open tray upwards. */
export const UploadFileIcon = drawing(
  24,
  <g stroke="none">
    <path d="M11.2 3.4a1.1 1.1 0 0 1 1.6 0l4.3 4.3a1.1 1.1 0 0 1-1.6 1.6l-2.4-2.4v8.3a1.1 1.1 0 0 1-2.2 0V6.9L8.5 9.3A1.1 1.1 0 0 1 6.9 7.7z" />
    <path d="M4.1 13.8a1.1 1.1 0 0 1 1.1 1.1v2.7c0 .7.5 1.2 1.2 1.2h11.2c.7 0 1.2-.5 1.2-1.2v-2.7a1.1 1.1 0 0 1 2.2 0v2.7a3.4 3.4 0 0 1-3.4 3.4H6.4A3.4 3.4 0 0 1 3 17.6v-2.7a1.1 1.1 0 0 1 1.1-1.1z" />
  </g>,
)

/**
 * Two separate straight strokes enclose no area, so the inherited fill draws nothing and only the
 * cross appears.
 */
export const ScriptCloseIcon = drawing(12, <path d="M2.5 2.5l7 7M9.5 2.5l-7 7" />)
/**
 * Exported by name as well as listed in the table, so both ways lead to the same component.
 */
export const FullscreenIcon = line(Maximize)

/**
 * This icon takes width and height instead of a size, so it does not go through `line`, and the
 * stroke is converted here on a basis of 24 units: size 12 gives 4.4 units, shown at half scale as
 * 2.2 pixels.
 */
const Transition: DesignSvgIcon = ({ size = 18, color = 'currentColor' }) => (
  <TransitionIcon width={size} height={size} color={color} strokeWidth={(24 / size) * LINE_PX} />
)
/**
 * Kept in a constant because three names in the table share this one icon; a change here alters
 * all three.
 */
const Fission = line(GalleryHorizontalEnd)

/** By the names that the designers gave their icon layers. */
export const DESIGN_SVG_ICONS: Readonly<Partial<Record<string, DesignSvgIcon>>> = {
  AIGC素材产生: line(Sparkles),
  AI成片: line(Repeat2),
  home: line(House),
  上传文件: UploadFileIcon,
  人脸融合: line(ScanFace),
  任务中心: line(ListChecks),
  团队_门店设置: line(UsersRound),
  声音克隆: line(AudioLines),
  帮助中心: line(CircleHelp),
  数字分身: line(ContactRound),
  数据看板: line(ChartNoAxesColumn),
  智能剪辑: line(WandSparkles),
  流量学院: line(GraduationCap),
  消息通知: line(Bell),
  矩阵分发: line(Waypoints),
  视频剪辑: line(Clapperboard),
  首页工作台: line(LayoutDashboard),
  AI对话: line(MessageSquareText),
  AI智能体: line(Bot),
  AI模板: line(LayoutTemplate),
  历史对话: line(History),
  快捷键: line(Command),
  批量仿写: line(PenLine),
  新建对话: line(MessageCirclePlus),
  更多: line(Ellipsis),
  添加: line(Plus),
  裂变: Fission,
  批量混剪: Fission,
  爆款复刻: Fission,
  知识库: line(BookOpen),
  '脚本创作-下拉': line(ChevronDown),
  '脚本创作-关闭': ScriptCloseIcon,
  解析台词: line(Captions),
  风险词: line(ShieldAlert),
  风险词检测: line(ShieldCheck),
  AI封面: line(Image),
  全屏: FullscreenIcon,
  分割: line(SquareSplitHorizontal),
  '垃圾箱（删除）': line(Trash2),
  复制轨道: line(Copy),
  '恢复（ctrl+shift+z）': line(Redo2),
  '撤销（ctrl+z）': line(Undo2),
  整段式口播轨道: line(Mic),
  整段式文字组: line(TextQuote),
  文字: line(Type),
  旋转: line(RotateCw),
  显示轨道: line(Eye),
  特效: line(Star),
  素材库: line(SquarePlay),
  背景音乐轨道: line(ListMusic),
  脚本: line(FileText),
  视频画面裁剪: line(Crop),
  视频裁剪轨道: line(ScissorsLineDashed),
  视频轨道: line(Film),
  贴纸: line(Smile),
  转场: Transition,
  重置: line(RotateCcw),
  键盘简介: line(Keyboard),
  镜像: line(FlipHorizontal2),
  问号: line(MessageCircleQuestionMark),
  音乐: line(Music),
  音效: line(AudioWaveform),
  音频: line(Volume2),
  预设分镜轨道: line(SquareStack),
}
