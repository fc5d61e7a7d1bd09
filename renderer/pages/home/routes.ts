import {
  AudioLines,
  ChartNoAxesColumn,
  Cloud,
  ContactRound,
  File,
  GalleryHorizontalEnd,
  Gem,
  GraduationCap,
  House,
  ImagePlus,
  LayoutGrid,
  ListChecks,
  type LucideIcon,
  Podcast,
  Repeat2,
  Replace,
  ScanFace,
  ScrollText,
  Settings,
  UsersRound,
  Waypoints,
} from 'lucide-react'
import type { I18nKey } from '../../i18n/translate'

/** What the workbench can show beside its rail. Any text may be asked for; one that names nothing is an untitled page. */
export type WorkbenchRoute = string

type Named<Prefix extends string> = Extract<I18nKey, `${Prefix}${string}`> extends `${Prefix}${infer Key}` ? Key : never
export type NavItem = Named<'nav.item.'>

export const NAV_GROUPS: readonly { title?: I18nKey; routes: readonly NavItem[] }[] = [
  { routes: ['home'] },
  { title: 'nav.group.create', routes: ['viral-clone', 'ai-film', 'ai-live', 'traffic'] },
  {
    title: 'nav.group.image',
    routes: ['image-replace', 'image-hot-cover', 'image-product-set', 'image-detail-page'],
  },
  { title: 'nav.group.material', routes: ['mix', 'avatar', 'voice', 'face'] },
  { title: 'nav.group.publish', routes: ['matrix', 'dashboard'] },
]

export const NAV_ACCOUNT_ITEMS = ['benefits', 'team', 'tasks'] as const satisfies readonly NavItem[]

const ICONS: Readonly<Partial<Record<WorkbenchRoute, LucideIcon>>> = {
  home: House,
  'viral-clone': GalleryHorizontalEnd,
  'image-hot-cover': GalleryHorizontalEnd,
  'ai-film': Repeat2,
  'ai-live': Podcast,
  traffic: GraduationCap,
  'image-replace': Replace,
  'image-product-set': LayoutGrid,
  'image-detail-page': ScrollText,
  mix: Cloud,
  avatar: ContactRound,
  voice: AudioLines,
  face: ScanFace,
  matrix: Waypoints,
  dashboard: ChartNoAxesColumn,
  benefits: Gem,
  team: UsersRound,
  tasks: ListChecks,
  'smart-slice': ImagePlus,
  settings: Settings,
}

export const routeIcon = (route: WorkbenchRoute): LucideIcon => ICONS[route] ?? File

const TITLED: readonly string[] = [...NAV_GROUPS.flatMap(({ routes }) => routes), ...NAV_ACCOUNT_ITEMS, 'settings']

export const routeTitleKey = (route: WorkbenchRoute): I18nKey =>
  TITLED.includes(route) ? (`nav.item.${route}` as I18nKey) : 'nav.unknownPage'
