/*
 * Maps the app's icon names to Lucide components and the categories of modules to those names.
 * Each component is imported from its own path, so only the icons listed here are pulled in. A new
 * icon needs an import and a row in the table; the type, the list of names and the lookup follow
 * from that. Names can share a drawing, as `send` and `arrowUp` do, so one can change later
 * without the other. The local import names don't always match the keys: `cube` draws `Box`, while
 * `box` draws `Package`.
 */
import type { LucideIcon } from 'lucide-react';
import Activity from 'lucide-react/icons/activity';
import ArrowDown from 'lucide-react/icons/arrow-down';
import ArrowLeft from 'lucide-react/icons/arrow-left';
import ArrowLeftRight from 'lucide-react/icons/arrow-left-right';
import ArrowRight from 'lucide-react/icons/arrow-right';
import ArrowUp from 'lucide-react/icons/arrow-up';
import ArrowUpRight from 'lucide-react/icons/arrow-up-right';
import AtSign from 'lucide-react/icons/at-sign';
import AudioLines from 'lucide-react/icons/audio-lines';
import Bell from 'lucide-react/icons/bell';
import BellOff from 'lucide-react/icons/bell-off';
import BookOpen from 'lucide-react/icons/book-open';
import Bookmark from 'lucide-react/icons/bookmark';
import Bot from 'lucide-react/icons/bot';
import Box from 'lucide-react/icons/box';
import Brain from 'lucide-react/icons/brain';
import Building from 'lucide-react/icons/building-2';
import Calendar from 'lucide-react/icons/calendar';
import Camera from 'lucide-react/icons/camera';
import Chart from 'lucide-react/icons/chart-column';
import Check from 'lucide-react/icons/check';
import ChevronDown from 'lucide-react/icons/chevron-down';
import ChevronLeft from 'lucide-react/icons/chevron-left';
import ChevronRight from 'lucide-react/icons/chevron-right';
import ChevronUp from 'lucide-react/icons/chevron-up';
import ChevronsUpDown from 'lucide-react/icons/chevrons-up-down';
import CircleCheck from 'lucide-react/icons/circle-check';
import CircleHelp from 'lucide-react/icons/circle-question-mark';
import Clock from 'lucide-react/icons/clock';
import Code from 'lucide-react/icons/code-xml';
import Columns from 'lucide-react/icons/columns-3';
import Copy from 'lucide-react/icons/copy';
import Dices from 'lucide-react/icons/dices';
import Download from 'lucide-react/icons/download';
import Ellipsis from 'lucide-react/icons/ellipsis';
import Eye from 'lucide-react/icons/eye';
import EyeOff from 'lucide-react/icons/eye-off';
import File from 'lucide-react/icons/file';
import FileText from 'lucide-react/icons/file-text';
import Folder from 'lucide-react/icons/folder';
import FolderOpen from 'lucide-react/icons/folder-open';
import Forward from 'lucide-react/icons/forward';
import Funnel from 'lucide-react/icons/funnel';
import Globe from 'lucide-react/icons/globe';
import Grip from 'lucide-react/icons/grip-vertical';
import Hash from 'lucide-react/icons/hash';
import History from 'lucide-react/icons/history';
import House from 'lucide-react/icons/house';
import Image from 'lucide-react/icons/image';
import Inbox from 'lucide-react/icons/inbox';
import Info from 'lucide-react/icons/info';
import Key from 'lucide-react/icons/key-round';
import Keyboard from 'lucide-react/icons/keyboard';
import Landmark from 'lucide-react/icons/landmark';
import Languages from 'lucide-react/icons/languages';
import Grid from 'lucide-react/icons/layout-grid';
import Link from 'lucide-react/icons/link';
import List from 'lucide-react/icons/list';
import ListChecks from 'lucide-react/icons/list-checks';
import ListFilter from 'lucide-react/icons/list-filter';
import Lock from 'lucide-react/icons/lock';
import LockOpen from 'lucide-react/icons/lock-open';
import LogIn from 'lucide-react/icons/log-in';
import LogOut from 'lucide-react/icons/log-out';
import Mail from 'lucide-react/icons/mail';
import MapPin from 'lucide-react/icons/map-pin';
import Maximize from 'lucide-react/icons/maximize-2';
import Merge from 'lucide-react/icons/merge';
import MessageCircle from 'lucide-react/icons/message-circle';
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import Minimize from 'lucide-react/icons/minimize-2';
import Minus from 'lucide-react/icons/minus';
import Monitor from 'lucide-react/icons/monitor';
import Moon from 'lucide-react/icons/moon';
import MousePointer from 'lucide-react/icons/mouse-pointer-2';
import Network from 'lucide-react/icons/network';
import Package from 'lucide-react/icons/package';
import PanelLeft from 'lucide-react/icons/panel-left';
import PanelRight from 'lucide-react/icons/panel-right';
import Paperclip from 'lucide-react/icons/paperclip';
import Pause from 'lucide-react/icons/pause';
import Pencil from 'lucide-react/icons/pencil';
import Phone from 'lucide-react/icons/phone';
import PhoneOff from 'lucide-react/icons/phone-off';
import Pin from 'lucide-react/icons/pin';
import Play from 'lucide-react/icons/play';
import Plug from 'lucide-react/icons/plug';
import Plus from 'lucide-react/icons/plus';
import Power from 'lucide-react/icons/power';
import Receipt from 'lucide-react/icons/receipt';
import Refresh from 'lucide-react/icons/refresh-cw';
import Reply from 'lucide-react/icons/reply';
import RotateCcw from 'lucide-react/icons/rotate-ccw';
import Save from 'lucide-react/icons/save';
import Search from 'lucide-react/icons/search';
import Settings from 'lucide-react/icons/settings';
import Share from 'lucide-react/icons/share-2';
import Shield from 'lucide-react/icons/shield';
import ShoppingCart from 'lucide-react/icons/shopping-cart';
import Smile from 'lucide-react/icons/smile';
import Sparkles from 'lucide-react/icons/sparkles';
import Square from 'lucide-react/icons/square';
import Star from 'lucide-react/icons/star';
import Store from 'lucide-react/icons/store';
import Sun from 'lucide-react/icons/sun';
import Table from 'lucide-react/icons/table';
import Tag from 'lucide-react/icons/tag';
import Terminal from 'lucide-react/icons/terminal';
import Ticket from 'lucide-react/icons/ticket';
import Trash from 'lucide-react/icons/trash-2';
import Alert from 'lucide-react/icons/triangle-alert';
import Undo from 'lucide-react/icons/undo-2';
import Upload from 'lucide-react/icons/upload';
import User from 'lucide-react/icons/user';
import UserMinus from 'lucide-react/icons/user-minus';
import UserPlus from 'lucide-react/icons/user-plus';
import Users from 'lucide-react/icons/users';
import Video from 'lucide-react/icons/video';
import VolumeOn from 'lucide-react/icons/volume-2';
import VolumeOff from 'lucide-react/icons/volume-x';
import Webhook from 'lucide-react/icons/webhook';
import Wifi from 'lucide-react/icons/wifi';
import WifiOff from 'lucide-react/icons/wifi-off';
import Wrench from 'lucide-react/icons/wrench';
import X from 'lucide-react/icons/x';
import Zap from 'lucide-react/icons/zap';
import ZoomIn from 'lucide-react/icons/zoom-in';
import ZoomOut from 'lucide-react/icons/zoom-out';

/** The kit's icons. Their names say what they mean in the app, not what they show. */
const ICONS = {
  alert: Alert,
  arrowDown: ArrowDown,
  arrowLeft: ArrowLeft,
  arrowRight: ArrowRight,
  arrowUp: ArrowUp,
  at: AtSign,
  bank: Landmark,
  bell: Bell,
  bellOff: BellOff,
  board: Columns,
  bolt: Zap,
  book: BookOpen,
  bookmark: Bookmark,
  bot: Bot,
  box: Package,
  building: Building,
  calendar: Calendar,
  camera: Camera,
  cart: ShoppingCart,
  chart: Chart,
  check: Check,
  checkCircle: CircleCheck,
  checklist: ListChecks,
  chevronDown: ChevronDown,
  chevronLeft: ChevronLeft,
  chevronRight: ChevronRight,
  chevronUp: ChevronUp,
  clock: Clock,
  code: Code,
  copy: Copy,
  cube: Box,
  dice: Dices,
  download: Download,
  edit: Pencil,
  expand: Maximize,
  external: ArrowUpRight,
  eye: Eye,
  eyeOff: EyeOff,
  file: File,
  fileText: FileText,
  filter: ListFilter,
  folder: Folder,
  folderOpen: FolderOpen,
  funnel: Funnel,
  globe: Globe,
  grid: Grid,
  grip: Grip,
  handoff: Forward,
  hash: Hash,
  help: CircleHelp,
  history: History,
  home: House,
  image: Image,
  inbox: Inbox,
  info: Info,
  key: Key,
  keyboard: Keyboard,
  link: Link,
  list: List,
  location: MapPin,
  lock: Lock,
  login: LogIn,
  logout: LogOut,
  mail: Mail,
  memory: Brain,
  merge: Merge,
  mic: Mic,
  micOff: MicOff,
  minimize: Minimize,
  minus: Minus,
  monitor: Monitor,
  moon: Moon,
  more: Ellipsis,
  mute: VolumeOff,
  network: Network,
  open: ArrowUpRight,
  panelLeft: PanelLeft,
  panelRight: PanelRight,
  paperclip: Paperclip,
  pause: Pause,
  phone: Phone,
  phoneOff: PhoneOff,
  pin: Pin,
  play: Play,
  plug: Plug,
  plus: Plus,
  pointer: MousePointer,
  power: Power,
  pulse: Activity,
  receipt: Receipt,
  refresh: Refresh,
  reply: Reply,
  restart: RotateCcw,
  save: Save,
  search: Search,
  send: ArrowUp,
  settings: Settings,
  share: Share,
  shield: Shield,
  smile: Smile,
  sort: ChevronsUpDown,
  sparkle: Sparkles,
  star: Star,
  stop: Square,
  store: Store,
  sun: Sun,
  swap: ArrowLeftRight,
  table: Table,
  tag: Tag,
  terminal: Terminal,
  thread: MessageCircle,
  ticket: Ticket,
  tool: Wrench,
  translate: Languages,
  trash: Trash,
  undo: Undo,
  unlock: LockOpen,
  update: Download,
  upload: Upload,
  user: User,
  userMinus: UserMinus,
  userPlus: UserPlus,
  users: Users,
  video: Video,
  volume: VolumeOn,
  wave: AudioLines,
  waveform: AudioLines,
  webhook: Webhook,
  wifi: Wifi,
  wifiOff: WifiOff,
  x: X,
  zoomIn: ZoomIn,
  zoomOut: ZoomOut,
} satisfies Record<string, LucideIcon>;

/**
 * The union of the table's keys. It stays exact because the table is checked with `satisfies`: an
 * annotation as `Record<string, LucideIcon>` would widen the keys to `string`, and a misspelled
 * name would then compile. Removing or renaming a row makes typed uses of the old name fail to
 * compile, but names that arrive as plain strings only fail when they're looked up.
 */
export type IconName = keyof typeof ICONS;

/**
 * Lists the names in the order of the table, from 'alert' to 'zoomOut'. `Object.keys` is typed as
 * returning plain strings, so the cast is needed; it holds because the table is a literal that
 * nothing here adds to. The names test uses this list to find icons that are asked for but not
 * defined.
 */
export const ICON_NAMES = Object.keys(ICONS) as IconName[];

/**
 * Tests own keys only. With `in`, inherited names such as 'constructor' or 'toString' would pass,
 * and the lookup would then return a function that isn't an icon. The match is exact, including
 * case: 'arrowUp' passes, while 'ArrowUp' and Lucide's own 'arrow-up' don't. As a type guard, it
 * also lets the lookup index the table without a cast.
 */
const isIconName = (name: string): name is IconName => Object.hasOwn(ICONS, name);

/**
 * Accepts any string, so it also suits names that come from data and not from code. It returns the
 * component itself, not an element, which leaves size and other props to the caller: 'box' gives
 * `Package`, and 'package' gives undefined because that is no key. Callers have to handle
 * undefined before rendering, since React throws on an undefined element type.
 */
export const iconComponent = (name: string): LucideIcon | undefined =>
  isIconName(name) ? ICONS[name] : undefined;

/**
 * The values are checked against the icon names when compiling, but the keys are plain strings, so
 * a misspelled category goes unnoticed and just never matches. Categories and icons are separate
 * sets of names, even where they look alike: the category 'code' has the icon `code`, but 'chat'
 * has `thread` and 'shipping' has `box`. 'other' is an ordinary category here, not a fallback for
 * unknown ones.
 */
const CATEGORY_ICONS: Record<string, IconName> = {
  media: 'image',
  dev: 'terminal',
  code: 'code',
  accounting: 'receipt',
  commerce: 'store',
  calendar: 'calendar',
  crm: 'funnel',
  analytics: 'chart',
  chat: 'thread',
  mail: 'mail',
  tickets: 'ticket',
  docs: 'book',
  files: 'folder',
  shopping: 'cart',
  monitoring: 'pulse',
  shipping: 'box',
  other: 'more',
};

/**
 * Returns an icon's name, not its component: 'dev' gives 'terminal', which `iconComponent`
 * resolves to `Terminal`. Null, undefined, an empty string and unknown categories all give
 * undefined, so the caller chooses the fallback. The check for an own key matters twice: it keeps
 * out inherited names such as 'constructor', and it makes a miss explicit where the type of the
 * table promises an icon for every string.
 */
export const moduleCategoryIcon = (category: string | null | undefined): IconName | undefined =>
  category && Object.hasOwn(CATEGORY_ICONS, category) ? CATEGORY_ICONS[category] : undefined;
