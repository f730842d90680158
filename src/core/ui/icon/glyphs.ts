import { faArrowLeft } from '@fortawesome/free-solid-svg-icons/faArrowLeft'
import { faArrowLeftLong } from '@fortawesome/free-solid-svg-icons/faArrowLeftLong'
import { faBagShopping } from '@fortawesome/free-solid-svg-icons/faBagShopping'
import { faBan } from '@fortawesome/free-solid-svg-icons/faBan'
import { faBell } from '@fortawesome/free-solid-svg-icons/faBell'
import { faBolt } from '@fortawesome/free-solid-svg-icons/faBolt'
import { faBookOpen } from '@fortawesome/free-solid-svg-icons/faBookOpen'
import { faBoxOpen } from '@fortawesome/free-solid-svg-icons/faBoxOpen'
import { faBriefcaseMedical } from '@fortawesome/free-solid-svg-icons/faBriefcaseMedical'
import { faBroom } from '@fortawesome/free-solid-svg-icons/faBroom'
import { faBullhorn } from '@fortawesome/free-solid-svg-icons/faBullhorn'
import { faCalendar } from '@fortawesome/free-solid-svg-icons/faCalendar'
import { faCamera } from '@fortawesome/free-solid-svg-icons/faCamera'
import { faCartShopping } from '@fortawesome/free-solid-svg-icons/faCartShopping'
import { faChampagneGlasses } from '@fortawesome/free-solid-svg-icons/faChampagneGlasses'
import { faChartLine } from '@fortawesome/free-solid-svg-icons/faChartLine'
import { faCheck } from '@fortawesome/free-solid-svg-icons/faCheck'
import { faChevronDown } from '@fortawesome/free-solid-svg-icons/faChevronDown'
import { faChevronLeft } from '@fortawesome/free-solid-svg-icons/faChevronLeft'
import { faChevronRight } from '@fortawesome/free-solid-svg-icons/faChevronRight'
import { faChevronUp } from '@fortawesome/free-solid-svg-icons/faChevronUp'
import { faCircle } from '@fortawesome/free-solid-svg-icons/faCircle'
import { faCircleCheck } from '@fortawesome/free-solid-svg-icons/faCircleCheck'
import { faCircleExclamation } from '@fortawesome/free-solid-svg-icons/faCircleExclamation'
import { faCircleInfo } from '@fortawesome/free-solid-svg-icons/faCircleInfo'
import { faCirclePlay } from '@fortawesome/free-solid-svg-icons/faCirclePlay'
import { faCircleQuestion } from '@fortawesome/free-solid-svg-icons/faCircleQuestion'
import { faCircleXmark } from '@fortawesome/free-solid-svg-icons/faCircleXmark'
import { faClipboardList } from '@fortawesome/free-solid-svg-icons/faClipboardList'
import { faClock } from '@fortawesome/free-solid-svg-icons/faClock'
import { faClockRotateLeft } from '@fortawesome/free-solid-svg-icons/faClockRotateLeft'
import { faCoins } from '@fortawesome/free-solid-svg-icons/faCoins'
import { faCompass } from '@fortawesome/free-solid-svg-icons/faCompass'
import { faCopy } from '@fortawesome/free-solid-svg-icons/faCopy'
import { faDumbbell } from '@fortawesome/free-solid-svg-icons/faDumbbell'
import { faFire } from '@fortawesome/free-solid-svg-icons/faFire'
import { faGift } from '@fortawesome/free-solid-svg-icons/faGift'
import { faGraduationCap } from '@fortawesome/free-solid-svg-icons/faGraduationCap'
import { faHand } from '@fortawesome/free-solid-svg-icons/faHand'
import { faHandHoldingHeart } from '@fortawesome/free-solid-svg-icons/faHandHoldingHeart'
import { faHeadset } from '@fortawesome/free-solid-svg-icons/faHeadset'
import { faHeart } from '@fortawesome/free-solid-svg-icons/faHeart'
import { faHeartPulse } from '@fortawesome/free-solid-svg-icons/faHeartPulse'
import { faHospital } from '@fortawesome/free-solid-svg-icons/faHospital'
import { faHouseChimney } from '@fortawesome/free-solid-svg-icons/faHouseChimney'
import { faHouseMedical } from '@fortawesome/free-solid-svg-icons/faHouseMedical'
import { faIdCard } from '@fortawesome/free-solid-svg-icons/faIdCard'
import { faImage } from '@fortawesome/free-solid-svg-icons/faImage'
import { faInbox } from '@fortawesome/free-solid-svg-icons/faInbox'
import { faKey } from '@fortawesome/free-solid-svg-icons/faKey'
import { faKitchenSet } from '@fortawesome/free-solid-svg-icons/faKitchenSet'
import { faLayerGroup } from '@fortawesome/free-solid-svg-icons/faLayerGroup'
import { faLocationArrow } from '@fortawesome/free-solid-svg-icons/faLocationArrow'
import { faLocationCrosshairs } from '@fortawesome/free-solid-svg-icons/faLocationCrosshairs'
import { faLocationDot } from '@fortawesome/free-solid-svg-icons/faLocationDot'
import { faLock } from '@fortawesome/free-solid-svg-icons/faLock'
import { faMagnifyingGlass } from '@fortawesome/free-solid-svg-icons/faMagnifyingGlass'
import { faMap } from '@fortawesome/free-solid-svg-icons/faMap'
import { faMessage } from '@fortawesome/free-solid-svg-icons/faMessage'
import { faMicrophone } from '@fortawesome/free-solid-svg-icons/faMicrophone'
import { faMinus } from '@fortawesome/free-solid-svg-icons/faMinus'
import { faNewspaper } from '@fortawesome/free-solid-svg-icons/faNewspaper'
import { faPen } from '@fortawesome/free-solid-svg-icons/faPen'
import { faPeopleGroup } from '@fortawesome/free-solid-svg-icons/faPeopleGroup'
import { faPersonCane } from '@fortawesome/free-solid-svg-icons/faPersonCane'
import { faPlus } from '@fortawesome/free-solid-svg-icons/faPlus'
import { faRectangleAd } from '@fortawesome/free-solid-svg-icons/faRectangleAd'
import { faRotate } from '@fortawesome/free-solid-svg-icons/faRotate'
import { faSeedling } from '@fortawesome/free-solid-svg-icons/faSeedling'
import { faShield } from '@fortawesome/free-solid-svg-icons/faShield'
import { faShieldHalved } from '@fortawesome/free-solid-svg-icons/faShieldHalved'
import { faSquareCheck } from '@fortawesome/free-solid-svg-icons/faSquareCheck'
import { faStaffSnake } from '@fortawesome/free-solid-svg-icons/faStaffSnake'
import { faStar } from '@fortawesome/free-solid-svg-icons/faStar'
import { faStore } from '@fortawesome/free-solid-svg-icons/faStore'
import { faTrashCan } from '@fortawesome/free-solid-svg-icons/faTrashCan'
import { faTriangleExclamation } from '@fortawesome/free-solid-svg-icons/faTriangleExclamation'
import { faTruckMedical } from '@fortawesome/free-solid-svg-icons/faTruckMedical'
import { faUser } from '@fortawesome/free-solid-svg-icons/faUser'
import { faUserLock } from '@fortawesome/free-solid-svg-icons/faUserLock'
import { faVideo } from '@fortawesome/free-solid-svg-icons/faVideo'
import { faWallet } from '@fortawesome/free-solid-svg-icons/faWallet'
import { faXmark } from '@fortawesome/free-solid-svg-icons/faXmark'
import { faYenSign } from '@fortawesome/free-solid-svg-icons/faYenSign'
import { alipay, apple, qq, weixin } from './brand-glyphs'

/** Every icon that the screens name. One import each, so that a build carries no other glyph. */
export const GLYPHS = {
  'arrow-left': faArrowLeft,
  'arrow-left-long': faArrowLeftLong,
  'bag-shopping': faBagShopping,
  ban: faBan,
  bell: faBell,
  bolt: faBolt,
  'book-open': faBookOpen,
  'box-open': faBoxOpen,
  'briefcase-medical': faBriefcaseMedical,
  broom: faBroom,
  bullhorn: faBullhorn,
  calendar: faCalendar,
  camera: faCamera,
  'cart-shopping': faCartShopping,
  'champagne-glasses': faChampagneGlasses,
  'chart-line': faChartLine,
  check: faCheck,
  'chevron-down': faChevronDown,
  'chevron-left': faChevronLeft,
  'chevron-right': faChevronRight,
  'chevron-up': faChevronUp,
  circle: faCircle,
  'circle-check': faCircleCheck,
  'circle-exclamation': faCircleExclamation,
  'circle-info': faCircleInfo,
  'circle-play': faCirclePlay,
  'circle-question': faCircleQuestion,
  'circle-xmark': faCircleXmark,
  'clipboard-list': faClipboardList,
  clock: faClock,
  'clock-rotate-left': faClockRotateLeft,
  coins: faCoins,
  compass: faCompass,
  copy: faCopy,
  dumbbell: faDumbbell,
  fire: faFire,
  gift: faGift,
  'graduation-cap': faGraduationCap,
  hand: faHand,
  'hand-holding-heart': faHandHoldingHeart,
  headset: faHeadset,
  heart: faHeart,
  'heart-pulse': faHeartPulse,
  hospital: faHospital,
  'house-chimney': faHouseChimney,
  'house-medical': faHouseMedical,
  'id-card': faIdCard,
  image: faImage,
  inbox: faInbox,
  key: faKey,
  'kitchen-set': faKitchenSet,
  'layer-group': faLayerGroup,
  'location-arrow': faLocationArrow,
  'location-crosshairs': faLocationCrosshairs,
  'location-dot': faLocationDot,
  lock: faLock,
  'magnifying-glass': faMagnifyingGlass,
  map: faMap,
  message: faMessage,
  microphone: faMicrophone,
  minus: faMinus,
  newspaper: faNewspaper,
  pen: faPen,
  'people-group': faPeopleGroup,
  'person-cane': faPersonCane,
  plus: faPlus,
  'rectangle-ad': faRectangleAd,
  rotate: faRotate,
  seedling: faSeedling,
  shield: faShield,
  'shield-halved': faShieldHalved,
  'square-check': faSquareCheck,
  'staff-snake': faStaffSnake,
  star: faStar,
  store: faStore,
  'trash-can': faTrashCan,
  'triangle-exclamation': faTriangleExclamation,
  'truck-medical': faTruckMedical,
  user: faUser,
  'user-lock': faUserLock,
  video: faVideo,
  wallet: faWallet,
  xmark: faXmark,
  'yen-sign': faYenSign,
  alipay,
  apple,
  qq,
  weixin,
} as const

export type IconName = keyof typeof GLYPHS
