// One import per glyph keeps the set's other six thousand out of the app.
import Activity03 from '@hugeicons/core-free-icons/Activity03Icon';
import Airplane01 from '@hugeicons/core-free-icons/Airplane01Icon';
import Alert02 from '@hugeicons/core-free-icons/Alert02Icon';
import AlertCircle from '@hugeicons/core-free-icons/AlertCircleIcon';
import Apple from '@hugeicons/core-free-icons/AppleIcon';
import ArrowDataTransferHorizontal from '@hugeicons/core-free-icons/ArrowDataTransferHorizontalIcon';
import ArrowDataTransferVertical from '@hugeicons/core-free-icons/ArrowDataTransferVerticalIcon';
import ArrowDown01 from '@hugeicons/core-free-icons/ArrowDown01Icon';
import ArrowDown02 from '@hugeicons/core-free-icons/ArrowDown02Icon';
import ArrowExpand01 from '@hugeicons/core-free-icons/ArrowExpand01Icon';
import ArrowLeft01 from '@hugeicons/core-free-icons/ArrowLeft01Icon';
import ArrowLeft02 from '@hugeicons/core-free-icons/ArrowLeft02Icon';
import ArrowRight01 from '@hugeicons/core-free-icons/ArrowRight01Icon';
import ArrowRight02 from '@hugeicons/core-free-icons/ArrowRight02Icon';
import ArrowTurnBackward from '@hugeicons/core-free-icons/ArrowTurnBackwardIcon';
import ArrowUp01 from '@hugeicons/core-free-icons/ArrowUp01Icon';
import ArrowUp02 from '@hugeicons/core-free-icons/ArrowUp02Icon';
import At from '@hugeicons/core-free-icons/AtIcon';
import Bank from '@hugeicons/core-free-icons/BankIcon';
import BedDouble from '@hugeicons/core-free-icons/BedDoubleIcon';
import Book02 from '@hugeicons/core-free-icons/Book02Icon';
import BrushCleaning from '@hugeicons/core-free-icons/BrushCleaningIcon';
import BubbleChat from '@hugeicons/core-free-icons/BubbleChatIcon';
import Bug01 from '@hugeicons/core-free-icons/Bug01Icon';
import Calendar01 from '@hugeicons/core-free-icons/Calendar01Icon';
import Calendar02 from '@hugeicons/core-free-icons/Calendar02Icon';
import Calendar05 from '@hugeicons/core-free-icons/Calendar05Icon';
import CalendarClock from '@hugeicons/core-free-icons/CalendarClockIcon';
import Call02 from '@hugeicons/core-free-icons/Call02Icon';
import Camera01 from '@hugeicons/core-free-icons/Camera01Icon';
import CameraRotated01 from '@hugeicons/core-free-icons/CameraRotated01Icon';
import Cancel01 from '@hugeicons/core-free-icons/Cancel01Icon';
import CancelCircle from '@hugeicons/core-free-icons/CancelCircleIcon';
import Cash01 from '@hugeicons/core-free-icons/Cash01Icon';
import CheckmarkCircle02 from '@hugeicons/core-free-icons/CheckmarkCircle02Icon';
import CircleArrowUp02 from '@hugeicons/core-free-icons/CircleArrowUp02Icon';
import Circle from '@hugeicons/core-free-icons/CircleIcon';
import Clock01 from '@hugeicons/core-free-icons/Clock01Icon';
import CloudOff from '@hugeicons/core-free-icons/CloudOffIcon';
import CloudUpload from '@hugeicons/core-free-icons/CloudUploadIcon';
import Compass from '@hugeicons/core-free-icons/CompassIcon';
import Copy01 from '@hugeicons/core-free-icons/Copy01Icon';
import DashboardSpeed02 from '@hugeicons/core-free-icons/DashboardSpeed02Icon';
import Delete02 from '@hugeicons/core-free-icons/Delete02Icon';
import Download01 from '@hugeicons/core-free-icons/Download01Icon';
import DragDropVertical from '@hugeicons/core-free-icons/DragDropVerticalIcon';
import Droplet from '@hugeicons/core-free-icons/DropletIcon';
import Edit02 from '@hugeicons/core-free-icons/Edit02Icon';
import FilterHorizontal from '@hugeicons/core-free-icons/FilterHorizontalIcon';
import Fire from '@hugeicons/core-free-icons/FireIcon';
import Flag02 from '@hugeicons/core-free-icons/Flag02Icon';
import Flash from '@hugeicons/core-free-icons/FlashIcon';
import FlashOff from '@hugeicons/core-free-icons/FlashOffIcon';
import Globe02 from '@hugeicons/core-free-icons/Globe02Icon';
import Google from '@hugeicons/core-free-icons/GoogleIcon';
import HandHelping from '@hugeicons/core-free-icons/HandHelpingIcon';
import HelpCircle from '@hugeicons/core-free-icons/HelpCircleIcon';
import Home03 from '@hugeicons/core-free-icons/Home03Icon';
import Hourglass from '@hugeicons/core-free-icons/HourglassIcon';
import Idea01 from '@hugeicons/core-free-icons/Idea01Icon';
import Image02 from '@hugeicons/core-free-icons/Image02Icon';
import InformationCircle from '@hugeicons/core-free-icons/InformationCircleIcon';
import Instagram from '@hugeicons/core-free-icons/InstagramIcon';
import Invoice01 from '@hugeicons/core-free-icons/Invoice01Icon';
import Key01 from '@hugeicons/core-free-icons/Key01Icon';
import LegalDocument01 from '@hugeicons/core-free-icons/LegalDocument01Icon';
import Lifebuoy from '@hugeicons/core-free-icons/LifebuoyIcon';
import Link04 from '@hugeicons/core-free-icons/Link04Icon';
import Location01 from '@hugeicons/core-free-icons/Location01Icon';
import Logout01 from '@hugeicons/core-free-icons/Logout01Icon';
import Logout03 from '@hugeicons/core-free-icons/Logout03Icon';
import Mail01 from '@hugeicons/core-free-icons/Mail01Icon';
import MailOpen02 from '@hugeicons/core-free-icons/MailOpen02Icon';
import Megaphone01 from '@hugeicons/core-free-icons/Megaphone01Icon';
import MessageMultiple01 from '@hugeicons/core-free-icons/MessageMultiple01Icon';
import MinusSign from '@hugeicons/core-free-icons/MinusSignIcon';
import MoreHorizontalCircle02 from '@hugeicons/core-free-icons/MoreHorizontalCircle02Icon';
import MoreHorizontal from '@hugeicons/core-free-icons/MoreHorizontalIcon';
import Navigation03 from '@hugeicons/core-free-icons/Navigation03Icon';
import NoteEdit from '@hugeicons/core-free-icons/NoteEditIcon';
import Notification01 from '@hugeicons/core-free-icons/Notification01Icon';
import NotificationOff01 from '@hugeicons/core-free-icons/NotificationOff01Icon';
import Package from '@hugeicons/core-free-icons/PackageIcon';
import PieChart from '@hugeicons/core-free-icons/PieChartIcon';
import Pin from '@hugeicons/core-free-icons/PinIcon';
import PlayCircle from '@hugeicons/core-free-icons/PlayCircleIcon';
import Play from '@hugeicons/core-free-icons/PlayIcon';
import PlusSignCircle from '@hugeicons/core-free-icons/PlusSignCircleIcon';
import PlusSign from '@hugeicons/core-free-icons/PlusSignIcon';
import QrCode from '@hugeicons/core-free-icons/QrCodeIcon';
import RadioButton from '@hugeicons/core-free-icons/RadioButtonIcon';
import Refresh from '@hugeicons/core-free-icons/RefreshIcon';
import Repeat from '@hugeicons/core-free-icons/RepeatIcon';
import Restaurant01 from '@hugeicons/core-free-icons/Restaurant01Icon';
import Scan from '@hugeicons/core-free-icons/ScanIcon';
import Search01 from '@hugeicons/core-free-icons/Search01Icon';
import Sent from '@hugeicons/core-free-icons/SentIcon';
import Settings01 from '@hugeicons/core-free-icons/Settings01Icon';
import Share03 from '@hugeicons/core-free-icons/Share03Icon';
import Share08 from '@hugeicons/core-free-icons/Share08Icon';
import ShieldCheck from '@hugeicons/core-free-icons/ShieldCheckIcon';
import Shirt01 from '@hugeicons/core-free-icons/Shirt01Icon';
import ShoppingBag01 from '@hugeicons/core-free-icons/ShoppingBag01Icon';
import ShoppingCart01 from '@hugeicons/core-free-icons/ShoppingCart01Icon';
import SmartPhone01 from '@hugeicons/core-free-icons/SmartPhone01Icon';
import Sparkles from '@hugeicons/core-free-icons/SparklesIcon';
import SquareLock02 from '@hugeicons/core-free-icons/SquareLock02Icon';
import SquareUnlock02 from '@hugeicons/core-free-icons/SquareUnlock02Icon';
import StopCircle from '@hugeicons/core-free-icons/StopCircleIcon';
import Tick02 from '@hugeicons/core-free-icons/Tick02Icon';
import TickDouble02 from '@hugeicons/core-free-icons/TickDouble02Icon';
import Ticket01 from '@hugeicons/core-free-icons/Ticket01Icon';
import Tiktok from '@hugeicons/core-free-icons/TiktokIcon';
import Train01 from '@hugeicons/core-free-icons/Train01Icon';
import Tv01 from '@hugeicons/core-free-icons/Tv01Icon';
import Unavailable from '@hugeicons/core-free-icons/UnavailableIcon';
import UserAdd01 from '@hugeicons/core-free-icons/UserAdd01Icon';
import UserCircle from '@hugeicons/core-free-icons/UserCircleIcon';
import UserGroup from '@hugeicons/core-free-icons/UserGroupIcon';
import User from '@hugeicons/core-free-icons/UserIcon';
import UserLock01 from '@hugeicons/core-free-icons/UserLock01Icon';
import UserMultiple from '@hugeicons/core-free-icons/UserMultipleIcon';
import UserQuestion01 from '@hugeicons/core-free-icons/UserQuestion01Icon';
import UserRemove01 from '@hugeicons/core-free-icons/UserRemove01Icon';
import View from '@hugeicons/core-free-icons/ViewIcon';
import ViewOffSlash from '@hugeicons/core-free-icons/ViewOffSlashIcon';
import Whatsapp from '@hugeicons/core-free-icons/WhatsappIcon';
import Wifi01 from '@hugeicons/core-free-icons/Wifi01Icon';

/** The glyph behind each icon name of the app. */
export const iconGlyphs = {
  add: PlusSign,
  'add-circle-outline': PlusSignCircle,
  airplane: Airplane01,
  'airplane-outline': Airplane01,
  alert: Alert02,
  'alert-circle': AlertCircle,
  'alert-circle-outline': AlertCircle,
  'arrow-back': ArrowLeft02,
  'arrow-down': ArrowDown02,
  'arrow-forward': ArrowRight02,
  'arrow-undo': ArrowTurnBackward,
  'arrow-up': ArrowUp02,
  'arrow-up-circle': CircleArrowUp02,
  'at-outline': At,
  'bag-handle-outline': ShoppingBag01,
  'ban-outline': Unavailable,
  'bed-outline': BedDouble,
  'book-outline': Book02,
  'brush-outline': BrushCleaning,
  'bug-outline': Bug01,
  'bulb-outline': Idea01,
  'calendar-clock-outline': CalendarClock,
  'calendar-number-outline': Calendar01,
  'calendar-outline': Calendar02,
  'call-outline': Call02,
  'camera-outline': Camera01,
  'camera-reverse-outline': CameraRotated01,
  'cart-outline': ShoppingCart01,
  'cash-outline': Cash01,
  'business-outline': Bank,
  'chatbubble-ellipses-outline': BubbleChat,
  'chatbubbles-outline': MessageMultiple01,
  checkmark: Tick02,
  'checkmark-circle': CheckmarkCircle02,
  'checkmark-circle-outline': CheckmarkCircle02,
  'checkmark-done': TickDouble02,
  'chevron-back': ArrowLeft01,
  'chevron-down': ArrowDown01,
  'chevron-forward': ArrowRight01,
  'chevron-up': ArrowUp01,
  close: Cancel01,
  'close-circle': CancelCircle,
  'close-circle-outline': CancelCircle,
  'cloud-offline-outline': CloudOff,
  'cloud-upload-outline': CloudUpload,
  'compass-outline': Compass,
  'copy-outline': Copy01,
  'create-outline': Edit02,
  'cube-outline': Package,
  'document-text-outline': LegalDocument01,
  'download-outline': Download01,
  'ellipse-outline': Circle,
  'ellipsis-horizontal': MoreHorizontal,
  'ellipsis-horizontal-circle-outline': MoreHorizontalCircle02,
  'exit-outline': Logout03,
  expand: ArrowExpand01,
  'eye-off-outline': ViewOffSlash,
  'eye-outline': View,
  'flag-outline': Flag02,
  'flame-outline': Fire,
  flash: Flash,
  'flash-off': FlashOff,
  'flash-outline': Flash,
  'globe-outline': Globe02,
  'hand-left-outline': HandHelping,
  'help-buoy-outline': Lifebuoy,
  'help-circle-outline': HelpCircle,
  home: Home03,
  'home-outline': Home03,
  'hourglass-outline': Hourglass,
  image: Image02,
  'image-outline': Image02,
  'information-circle-outline': InformationCircle,
  'key-outline': Key01,
  link: Link04,
  'link-outline': Link04,
  'location-outline': Location01,
  'lock-closed': SquareLock02,
  'lock-closed-outline': SquareLock02,
  'lock-open-outline': SquareUnlock02,
  'log-outline': NoteEdit,
  'log-out-outline': Logout01,
  'logo-apple': Apple,
  'logo-google': Google,
  'logo-instagram': Instagram,
  'logo-tiktok': Tiktok,
  'logo-whatsapp': Whatsapp,
  'mail-open-outline': MailOpen02,
  'mail-outline': Mail01,
  'megaphone-outline': Megaphone01,
  'navigation-outline': Navigation03,
  'notifications-off-outline': NotificationOff01,
  'notifications-outline': Notification01,
  'options-outline': FilterHorizontal,
  pencil: Edit02,
  'pencil-outline': Edit02,
  'pie-chart-outline': PieChart,
  people: UserMultiple,
  'people-outline': UserMultiple,
  'people-multiple-outline': UserGroup,
  'person-add-outline': UserAdd01,
  'person-circle-outline': UserCircle,
  'person-lock-outline': UserLock01,
  'person-outline': User,
  'person-question-outline': UserQuestion01,
  'person-remove-outline': UserRemove01,
  'phone-portrait-outline': SmartPhone01,
  pin: Pin,
  'play-circle-outline': PlayCircle,
  'play-outline': Play,
  'pulse-outline': Activity03,
  'qr-code-outline': QrCode,
  'radio-button-off': Circle,
  'radio-button-on': RadioButton,
  'receipt-outline': Invoice01,
  'refresh-outline': Refresh,
  remove: MinusSign,
  'remove-outline': MinusSign,
  'reorder-three-outline': DragDropVertical,
  'repeat-outline': Repeat,
  'restaurant-outline': Restaurant01,
  'scan-outline': Scan,
  search: Search01,
  'search-outline': Search01,
  send: Sent,
  'settings-outline': Settings01,
  'share-outline': Share08,
  'share-up': Share03,
  'shield-checkmark-outline': ShieldCheck,
  'shirt-outline': Shirt01,
  'sparkles-outline': Sparkles,
  'speedometer-outline': DashboardSpeed02,
  'stop-circle-outline': StopCircle,
  'swap-horizontal': ArrowDataTransferHorizontal,
  'swap-horizontal-outline': ArrowDataTransferHorizontal,
  'swap-vertical': ArrowDataTransferVertical,
  'ticket-outline': Ticket01,
  'time-outline': Clock01,
  'today-outline': Calendar05,
  'train-outline': Train01,
  'trash-outline': Delete02,
  'tv-outline': Tv01,
  'warning-outline': Alert02,
  'water-outline': Droplet,
  'wifi-outline': Wifi01,
} as const;

/**
 * The exact names of the table, which `as const` and the lack of a wider annotation keep as
 * literals. Tables such as `APP_ICONS` are checked against this type, so removing or renaming a
 * key here breaks every place that names it in code. Names held in data are not covered by that
 * and have to pass `isIconName`. Different names may share one glyph: `home` and `home-outline`
 * both give Home03, and `flash` and `flash-outline` both give Flash, so changing between such a
 * pair leaves the drawing the same.
 */
export type IconName = keyof typeof iconGlyphs;

/** For names that come from data: whether the app has an icon of that name. */
export function isIconName(name: string): name is IconName {
  // Looks at the table's own keys only. With `in`, or a plain lookup, `toString` would count as a
  // name, since every object inherits it, and a function would then reach `Glyph` in place of a
  // drawing. So 'home' passes, while 'toString', 'Home' and an empty string don't: the match is
  // exact, with no trimming and no change of case. After a true result the compiler treats the
  // string as an `IconName`, which lets the caller index `iconGlyphs` with it.
  return Object.hasOwn(iconGlyphs, name);
}
