import { faArrowLeft } from '@fortawesome/free-solid-svg-icons/faArrowLeft'
import { faArrowLeftLong } from '@fortawesome/free-solid-svg-icons/faArrowLeftLong'
import { faBagShopping } from '@fortawesome/free-solid-svg-icons/faBagShopping'
import { faBan } from '@fortawesome/free-solid-svg-icons/faBan'
import { faBell } from '@fortawesome/free-solid-svg-icons/faBell'
import { faBellSlash } from '@fortawesome/free-solid-svg-icons/faBellSlash'
import { faBolt } from '@fortawesome/free-solid-svg-icons/faBolt'
import { faBookOpen } from '@fortawesome/free-solid-svg-icons/faBookOpen'
import { faBox } from '@fortawesome/free-solid-svg-icons/faBox'
import { faBoxOpen } from '@fortawesome/free-solid-svg-icons/faBoxOpen'
import { faBriefcaseMedical } from '@fortawesome/free-solid-svg-icons/faBriefcaseMedical'
import { faBroom } from '@fortawesome/free-solid-svg-icons/faBroom'
import { faBuilding } from '@fortawesome/free-solid-svg-icons/faBuilding'
import { faBuildingColumns } from '@fortawesome/free-solid-svg-icons/faBuildingColumns'
import { faBullhorn } from '@fortawesome/free-solid-svg-icons/faBullhorn'
import { faCalendar } from '@fortawesome/free-solid-svg-icons/faCalendar'
import { faCalendarCheck } from '@fortawesome/free-solid-svg-icons/faCalendarCheck'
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
import { faClipboardCheck } from '@fortawesome/free-solid-svg-icons/faClipboardCheck'
import { faClipboardList } from '@fortawesome/free-solid-svg-icons/faClipboardList'
import { faClock } from '@fortawesome/free-solid-svg-icons/faClock'
import { faClockRotateLeft } from '@fortawesome/free-solid-svg-icons/faClockRotateLeft'
import { faCoins } from '@fortawesome/free-solid-svg-icons/faCoins'
import { faCompass } from '@fortawesome/free-solid-svg-icons/faCompass'
import { faCopy } from '@fortawesome/free-solid-svg-icons/faCopy'
import { faCreditCard } from '@fortawesome/free-solid-svg-icons/faCreditCard'
import { faCrown } from '@fortawesome/free-solid-svg-icons/faCrown'
import { faDumbbell } from '@fortawesome/free-solid-svg-icons/faDumbbell'
import { faEye } from '@fortawesome/free-solid-svg-icons/faEye'
import { faFaceFrown } from '@fortawesome/free-solid-svg-icons/faFaceFrown'
import { faFaceSmile } from '@fortawesome/free-solid-svg-icons/faFaceSmile'
import { faFileCircleQuestion } from '@fortawesome/free-solid-svg-icons/faFileCircleQuestion'
import { faFileInvoice } from '@fortawesome/free-solid-svg-icons/faFileInvoice'
import { faFileShield } from '@fortawesome/free-solid-svg-icons/faFileShield'
import { faFileSignature } from '@fortawesome/free-solid-svg-icons/faFileSignature'
import { faFingerprint } from '@fortawesome/free-solid-svg-icons/faFingerprint'
import { faFire } from '@fortawesome/free-solid-svg-icons/faFire'
import { faFlask } from '@fortawesome/free-solid-svg-icons/faFlask'
import { faGift } from '@fortawesome/free-solid-svg-icons/faGift'
import { faGraduationCap } from '@fortawesome/free-solid-svg-icons/faGraduationCap'
import { faHand } from '@fortawesome/free-solid-svg-icons/faHand'
import { faHandHoldingHeart } from '@fortawesome/free-solid-svg-icons/faHandHoldingHeart'
import { faHeadset } from '@fortawesome/free-solid-svg-icons/faHeadset'
import { faHeart } from '@fortawesome/free-solid-svg-icons/faHeart'
import { faHeartPulse } from '@fortawesome/free-solid-svg-icons/faHeartPulse'
import { faHospital } from '@fortawesome/free-solid-svg-icons/faHospital'
import { faHourglassHalf } from '@fortawesome/free-solid-svg-icons/faHourglassHalf'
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
import { faPaperPlane } from '@fortawesome/free-solid-svg-icons/faPaperPlane'
import { faPause } from '@fortawesome/free-solid-svg-icons/faPause'
import { faPen } from '@fortawesome/free-solid-svg-icons/faPen'
import { faPeopleGroup } from '@fortawesome/free-solid-svg-icons/faPeopleGroup'
import { faPersonCane } from '@fortawesome/free-solid-svg-icons/faPersonCane'
import { faPhone } from '@fortawesome/free-solid-svg-icons/faPhone'
import { faPhoneSlash } from '@fortawesome/free-solid-svg-icons/faPhoneSlash'
import { faPhotoFilm } from '@fortawesome/free-solid-svg-icons/faPhotoFilm'
import { faPlay } from '@fortawesome/free-solid-svg-icons/faPlay'
import { faPlus } from '@fortawesome/free-solid-svg-icons/faPlus'
import { faRectangleAd } from '@fortawesome/free-solid-svg-icons/faRectangleAd'
import { faRepeat } from '@fortawesome/free-solid-svg-icons/faRepeat'
import { faRotate } from '@fortawesome/free-solid-svg-icons/faRotate'
import { faSatelliteDish } from '@fortawesome/free-solid-svg-icons/faSatelliteDish'
import { faSeedling } from '@fortawesome/free-solid-svg-icons/faSeedling'
import { faShield } from '@fortawesome/free-solid-svg-icons/faShield'
import { faShieldHalved } from '@fortawesome/free-solid-svg-icons/faShieldHalved'
import { faSignature } from '@fortawesome/free-solid-svg-icons/faSignature'
import { faSquareCheck } from '@fortawesome/free-solid-svg-icons/faSquareCheck'
import { faStaffSnake } from '@fortawesome/free-solid-svg-icons/faStaffSnake'
import { faStar } from '@fortawesome/free-solid-svg-icons/faStar'
import { faStop } from '@fortawesome/free-solid-svg-icons/faStop'
import { faStore } from '@fortawesome/free-solid-svg-icons/faStore'
import { faTicket } from '@fortawesome/free-solid-svg-icons/faTicket'
import { faToolbox } from '@fortawesome/free-solid-svg-icons/faToolbox'
import { faTrashCan } from '@fortawesome/free-solid-svg-icons/faTrashCan'
import { faTriangleExclamation } from '@fortawesome/free-solid-svg-icons/faTriangleExclamation'
import { faTruckMedical } from '@fortawesome/free-solid-svg-icons/faTruckMedical'
import { faUmbrella } from '@fortawesome/free-solid-svg-icons/faUmbrella'
import { faUser } from '@fortawesome/free-solid-svg-icons/faUser'
import { faUserLock } from '@fortawesome/free-solid-svg-icons/faUserLock'
import { faUserNurse } from '@fortawesome/free-solid-svg-icons/faUserNurse'
import { faUserSecret } from '@fortawesome/free-solid-svg-icons/faUserSecret'
import { faVideo } from '@fortawesome/free-solid-svg-icons/faVideo'
import { faVolumeHigh } from '@fortawesome/free-solid-svg-icons/faVolumeHigh'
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
  'bell-slash': faBellSlash,
  bolt: faBolt,
  'book-open': faBookOpen,
  box: faBox,
  'box-open': faBoxOpen,
  'briefcase-medical': faBriefcaseMedical,
  broom: faBroom,
  building: faBuilding,
  'building-columns': faBuildingColumns,
  bullhorn: faBullhorn,
  calendar: faCalendar,
  'calendar-check': faCalendarCheck,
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
  'clipboard-check': faClipboardCheck,
  'clipboard-list': faClipboardList,
  clock: faClock,
  'clock-rotate-left': faClockRotateLeft,
  coins: faCoins,
  compass: faCompass,
  copy: faCopy,
  'credit-card': faCreditCard,
  crown: faCrown,
  dumbbell: faDumbbell,
  eye: faEye,
  'face-frown': faFaceFrown,
  'face-smile': faFaceSmile,
  'file-circle-question': faFileCircleQuestion,
  'file-invoice': faFileInvoice,
  'file-shield': faFileShield,
  'file-signature': faFileSignature,
  fingerprint: faFingerprint,
  fire: faFire,
  flask: faFlask,
  gift: faGift,
  'graduation-cap': faGraduationCap,
  hand: faHand,
  'hand-holding-heart': faHandHoldingHeart,
  headset: faHeadset,
  heart: faHeart,
  'heart-pulse': faHeartPulse,
  hospital: faHospital,
  'hourglass-half': faHourglassHalf,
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
  pause: faPause,
  'paper-plane': faPaperPlane,
  pen: faPen,
  'people-group': faPeopleGroup,
  'person-cane': faPersonCane,
  phone: faPhone,
  'phone-slash': faPhoneSlash,
  'photo-film': faPhotoFilm,
  play: faPlay,
  plus: faPlus,
  'rectangle-ad': faRectangleAd,
  repeat: faRepeat,
  rotate: faRotate,
  'satellite-dish': faSatelliteDish,
  seedling: faSeedling,
  shield: faShield,
  'shield-halved': faShieldHalved,
  signature: faSignature,
  'square-check': faSquareCheck,
  'staff-snake': faStaffSnake,
  star: faStar,
  stop: faStop,
  store: faStore,
  ticket: faTicket,
  toolbox: faToolbox,
  'trash-can': faTrashCan,
  'triangle-exclamation': faTriangleExclamation,
  'truck-medical': faTruckMedical,
  umbrella: faUmbrella,
  user: faUser,
  'user-lock': faUserLock,
  'user-nurse': faUserNurse,
  'user-secret': faUserSecret,
  video: faVideo,
  'volume-high': faVolumeHigh,
  wallet: faWallet,
  xmark: faXmark,
  'yen-sign': faYenSign,
  alipay,
  apple,
  qq,
  weixin,
} as const

export type IconName = keyof typeof GLYPHS
