import { faArrowDown } from '@fortawesome/free-solid-svg-icons/faArrowDown'
import { faArrowLeft } from '@fortawesome/free-solid-svg-icons/faArrowLeft'
import { faArrowLeftLong } from '@fortawesome/free-solid-svg-icons/faArrowLeftLong'
import { faArrowRotateLeft } from '@fortawesome/free-solid-svg-icons/faArrowRotateLeft'
import { faArrowUp } from '@fortawesome/free-solid-svg-icons/faArrowUp'
import { faAward } from '@fortawesome/free-solid-svg-icons/faAward'
import { faBaby } from '@fortawesome/free-solid-svg-icons/faBaby'
import { faBagShopping } from '@fortawesome/free-solid-svg-icons/faBagShopping'
import { faBan } from '@fortawesome/free-solid-svg-icons/faBan'
import { faBasketShopping } from '@fortawesome/free-solid-svg-icons/faBasketShopping'
import { faBed } from '@fortawesome/free-solid-svg-icons/faBed'
import { faBell } from '@fortawesome/free-solid-svg-icons/faBell'
import { faBellSlash } from '@fortawesome/free-solid-svg-icons/faBellSlash'
import { faBlender } from '@fortawesome/free-solid-svg-icons/faBlender'
import { faBolt } from '@fortawesome/free-solid-svg-icons/faBolt'
import { faBook } from '@fortawesome/free-solid-svg-icons/faBook'
import { faBookmark } from '@fortawesome/free-solid-svg-icons/faBookmark'
import { faBookOpen } from '@fortawesome/free-solid-svg-icons/faBookOpen'
import { faBox } from '@fortawesome/free-solid-svg-icons/faBox'
import { faBoxArchive } from '@fortawesome/free-solid-svg-icons/faBoxArchive'
import { faBoxOpen } from '@fortawesome/free-solid-svg-icons/faBoxOpen'
import { faBriefcaseMedical } from '@fortawesome/free-solid-svg-icons/faBriefcaseMedical'
import { faBroom } from '@fortawesome/free-solid-svg-icons/faBroom'
import { faBrush } from '@fortawesome/free-solid-svg-icons/faBrush'
import { faBucket } from '@fortawesome/free-solid-svg-icons/faBucket'
import { faBuilding } from '@fortawesome/free-solid-svg-icons/faBuilding'
import { faBuildingColumns } from '@fortawesome/free-solid-svg-icons/faBuildingColumns'
import { faBullhorn } from '@fortawesome/free-solid-svg-icons/faBullhorn'
import { faCalendar } from '@fortawesome/free-solid-svg-icons/faCalendar'
import { faCalendarCheck } from '@fortawesome/free-solid-svg-icons/faCalendarCheck'
import { faCalendarDay } from '@fortawesome/free-solid-svg-icons/faCalendarDay'
import { faCalendarWeek } from '@fortawesome/free-solid-svg-icons/faCalendarWeek'
import { faCamera } from '@fortawesome/free-solid-svg-icons/faCamera'
import { faCartShopping } from '@fortawesome/free-solid-svg-icons/faCartShopping'
import { faCertificate } from '@fortawesome/free-solid-svg-icons/faCertificate'
import { faChampagneGlasses } from '@fortawesome/free-solid-svg-icons/faChampagneGlasses'
import { faChartColumn } from '@fortawesome/free-solid-svg-icons/faChartColumn'
import { faChartLine } from '@fortawesome/free-solid-svg-icons/faChartLine'
import { faChartPie } from '@fortawesome/free-solid-svg-icons/faChartPie'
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
import { faCity } from '@fortawesome/free-solid-svg-icons/faCity'
import { faClapperboard } from '@fortawesome/free-solid-svg-icons/faClapperboard'
import { faClipboardCheck } from '@fortawesome/free-solid-svg-icons/faClipboardCheck'
import { faClipboardList } from '@fortawesome/free-solid-svg-icons/faClipboardList'
import { faClock } from '@fortawesome/free-solid-svg-icons/faClock'
import { faClockRotateLeft } from '@fortawesome/free-solid-svg-icons/faClockRotateLeft'
import { faCloudSun } from '@fortawesome/free-solid-svg-icons/faCloudSun'
import { faCodeBranch } from '@fortawesome/free-solid-svg-icons/faCodeBranch'
import { faCoins } from '@fortawesome/free-solid-svg-icons/faCoins'
import { faComments } from '@fortawesome/free-solid-svg-icons/faComments'
import { faCompass } from '@fortawesome/free-solid-svg-icons/faCompass'
import { faCopy } from '@fortawesome/free-solid-svg-icons/faCopy'
import { faCreditCard } from '@fortawesome/free-solid-svg-icons/faCreditCard'
import { faCrosshairs } from '@fortawesome/free-solid-svg-icons/faCrosshairs'
import { faCrown } from '@fortawesome/free-solid-svg-icons/faCrown'
import { faDesktop } from '@fortawesome/free-solid-svg-icons/faDesktop'
import { faDiagramProject } from '@fortawesome/free-solid-svg-icons/faDiagramProject'
import { faDownload } from '@fortawesome/free-solid-svg-icons/faDownload'
import { faDroplet } from '@fortawesome/free-solid-svg-icons/faDroplet'
import { faDumbbell } from '@fortawesome/free-solid-svg-icons/faDumbbell'
import { faEarthAsia } from '@fortawesome/free-solid-svg-icons/faEarthAsia'
import { faEllipsis } from '@fortawesome/free-solid-svg-icons/faEllipsis'
import { faEnvelope } from '@fortawesome/free-solid-svg-icons/faEnvelope'
import { faExpand } from '@fortawesome/free-solid-svg-icons/faExpand'
import { faEye } from '@fortawesome/free-solid-svg-icons/faEye'
import { faEyeSlash } from '@fortawesome/free-solid-svg-icons/faEyeSlash'
import { faFaceFrown } from '@fortawesome/free-solid-svg-icons/faFaceFrown'
import { faFaceSmile } from '@fortawesome/free-solid-svg-icons/faFaceSmile'
import { faFan } from '@fortawesome/free-solid-svg-icons/faFan'
import { faFileAudio } from '@fortawesome/free-solid-svg-icons/faFileAudio'
import { faFileCircleQuestion } from '@fortawesome/free-solid-svg-icons/faFileCircleQuestion'
import { faFileContract } from '@fortawesome/free-solid-svg-icons/faFileContract'
import { faFileImport } from '@fortawesome/free-solid-svg-icons/faFileImport'
import { faFileInvoice } from '@fortawesome/free-solid-svg-icons/faFileInvoice'
import { faFileInvoiceDollar } from '@fortawesome/free-solid-svg-icons/faFileInvoiceDollar'
import { faFileLines } from '@fortawesome/free-solid-svg-icons/faFileLines'
import { faFileMedical } from '@fortawesome/free-solid-svg-icons/faFileMedical'
import { faFilePdf } from '@fortawesome/free-solid-svg-icons/faFilePdf'
import { faFilePowerpoint } from '@fortawesome/free-solid-svg-icons/faFilePowerpoint'
import { faFileShield } from '@fortawesome/free-solid-svg-icons/faFileShield'
import { faFileSignature } from '@fortawesome/free-solid-svg-icons/faFileSignature'
import { faFileWord } from '@fortawesome/free-solid-svg-icons/faFileWord'
import { faFilm } from '@fortawesome/free-solid-svg-icons/faFilm'
import { faFingerprint } from '@fortawesome/free-solid-svg-icons/faFingerprint'
import { faFire } from '@fortawesome/free-solid-svg-icons/faFire'
import { faFlag } from '@fortawesome/free-solid-svg-icons/faFlag'
import { faFlask } from '@fortawesome/free-solid-svg-icons/faFlask'
import { faFolder } from '@fortawesome/free-solid-svg-icons/faFolder'
import { faFolderOpen } from '@fortawesome/free-solid-svg-icons/faFolderOpen'
import { faGaugeHigh } from '@fortawesome/free-solid-svg-icons/faGaugeHigh'
import { faGavel } from '@fortawesome/free-solid-svg-icons/faGavel'
import { faGear } from '@fortawesome/free-solid-svg-icons/faGear'
import { faGift } from '@fortawesome/free-solid-svg-icons/faGift'
import { faGlobe } from '@fortawesome/free-solid-svg-icons/faGlobe'
import { faGraduationCap } from '@fortawesome/free-solid-svg-icons/faGraduationCap'
import { faGrip } from '@fortawesome/free-solid-svg-icons/faGrip'
import { faHand } from '@fortawesome/free-solid-svg-icons/faHand'
import { faHandHoldingDollar } from '@fortawesome/free-solid-svg-icons/faHandHoldingDollar'
import { faHandHoldingHeart } from '@fortawesome/free-solid-svg-icons/faHandHoldingHeart'
import { faHandshakeAngle } from '@fortawesome/free-solid-svg-icons/faHandshakeAngle'
import { faHeading } from '@fortawesome/free-solid-svg-icons/faHeading'
import { faHeadset } from '@fortawesome/free-solid-svg-icons/faHeadset'
import { faHeart } from '@fortawesome/free-solid-svg-icons/faHeart'
import { faHeartPulse } from '@fortawesome/free-solid-svg-icons/faHeartPulse'
import { faHospital } from '@fortawesome/free-solid-svg-icons/faHospital'
import { faHourglassHalf } from '@fortawesome/free-solid-svg-icons/faHourglassHalf'
import { faHouse } from '@fortawesome/free-solid-svg-icons/faHouse'
import { faHouseChimney } from '@fortawesome/free-solid-svg-icons/faHouseChimney'
import { faHouseMedical } from '@fortawesome/free-solid-svg-icons/faHouseMedical'
import { faIdCard } from '@fortawesome/free-solid-svg-icons/faIdCard'
import { faImage } from '@fortawesome/free-solid-svg-icons/faImage'
import { faImages } from '@fortawesome/free-solid-svg-icons/faImages'
import { faInbox } from '@fortawesome/free-solid-svg-icons/faInbox'
import { faKey } from '@fortawesome/free-solid-svg-icons/faKey'
import { faKitchenSet } from '@fortawesome/free-solid-svg-icons/faKitchenSet'
import { faLayerGroup } from '@fortawesome/free-solid-svg-icons/faLayerGroup'
import { faLeaf } from '@fortawesome/free-solid-svg-icons/faLeaf'
import { faLink } from '@fortawesome/free-solid-svg-icons/faLink'
import { faList } from '@fortawesome/free-solid-svg-icons/faList'
import { faListCheck } from '@fortawesome/free-solid-svg-icons/faListCheck'
import { faListOl } from '@fortawesome/free-solid-svg-icons/faListOl'
import { faListUl } from '@fortawesome/free-solid-svg-icons/faListUl'
import { faLocationArrow } from '@fortawesome/free-solid-svg-icons/faLocationArrow'
import { faLocationCrosshairs } from '@fortawesome/free-solid-svg-icons/faLocationCrosshairs'
import { faLocationDot } from '@fortawesome/free-solid-svg-icons/faLocationDot'
import { faLock } from '@fortawesome/free-solid-svg-icons/faLock'
import { faMagnifyingGlass } from '@fortawesome/free-solid-svg-icons/faMagnifyingGlass'
import { faMap } from '@fortawesome/free-solid-svg-icons/faMap'
import { faMapLocationDot } from '@fortawesome/free-solid-svg-icons/faMapLocationDot'
import { faMedal } from '@fortawesome/free-solid-svg-icons/faMedal'
import { faMessage } from '@fortawesome/free-solid-svg-icons/faMessage'
import { faMicrophone } from '@fortawesome/free-solid-svg-icons/faMicrophone'
import { faMicrophoneSlash } from '@fortawesome/free-solid-svg-icons/faMicrophoneSlash'
import { faMinus } from '@fortawesome/free-solid-svg-icons/faMinus'
import { faMobileScreenButton } from '@fortawesome/free-solid-svg-icons/faMobileScreenButton'
import { faMoneyBillTransfer } from '@fortawesome/free-solid-svg-icons/faMoneyBillTransfer'
import { faMoneyCheckDollar } from '@fortawesome/free-solid-svg-icons/faMoneyCheckDollar'
import { faMoon } from '@fortawesome/free-solid-svg-icons/faMoon'
import { faNewspaper } from '@fortawesome/free-solid-svg-icons/faNewspaper'
import { faNotesMedical } from '@fortawesome/free-solid-svg-icons/faNotesMedical'
import { faPalette } from '@fortawesome/free-solid-svg-icons/faPalette'
import { faPaperclip } from '@fortawesome/free-solid-svg-icons/faPaperclip'
import { faPaperPlane } from '@fortawesome/free-solid-svg-icons/faPaperPlane'
import { faParagraph } from '@fortawesome/free-solid-svg-icons/faParagraph'
import { faPause } from '@fortawesome/free-solid-svg-icons/faPause'
import { faPen } from '@fortawesome/free-solid-svg-icons/faPen'
import { faPeopleGroup } from '@fortawesome/free-solid-svg-icons/faPeopleGroup'
import { faPercent } from '@fortawesome/free-solid-svg-icons/faPercent'
import { faPersonCane } from '@fortawesome/free-solid-svg-icons/faPersonCane'
import { faPersonWalking } from '@fortawesome/free-solid-svg-icons/faPersonWalking'
import { faPhone } from '@fortawesome/free-solid-svg-icons/faPhone'
import { faPhoneSlash } from '@fortawesome/free-solid-svg-icons/faPhoneSlash'
import { faPhoneVolume } from '@fortawesome/free-solid-svg-icons/faPhoneVolume'
import { faPhotoFilm } from '@fortawesome/free-solid-svg-icons/faPhotoFilm'
import { faPlay } from '@fortawesome/free-solid-svg-icons/faPlay'
import { faPlus } from '@fortawesome/free-solid-svg-icons/faPlus'
import { faPumpSoap } from '@fortawesome/free-solid-svg-icons/faPumpSoap'
import { faQrcode } from '@fortawesome/free-solid-svg-icons/faQrcode'
import { faQuoteLeft } from '@fortawesome/free-solid-svg-icons/faQuoteLeft'
import { faReceipt } from '@fortawesome/free-solid-svg-icons/faReceipt'
import { faRectangleAd } from '@fortawesome/free-solid-svg-icons/faRectangleAd'
import { faRepeat } from '@fortawesome/free-solid-svg-icons/faRepeat'
import { faRightFromBracket } from '@fortawesome/free-solid-svg-icons/faRightFromBracket'
import { faRightLeft } from '@fortawesome/free-solid-svg-icons/faRightLeft'
import { faRobot } from '@fortawesome/free-solid-svg-icons/faRobot'
import { faRocket } from '@fortawesome/free-solid-svg-icons/faRocket'
import { faRotate } from '@fortawesome/free-solid-svg-icons/faRotate'
import { faRoute } from '@fortawesome/free-solid-svg-icons/faRoute'
import { faSatelliteDish } from '@fortawesome/free-solid-svg-icons/faSatelliteDish'
import { faScaleBalanced } from '@fortawesome/free-solid-svg-icons/faScaleBalanced'
import { faScrewdriverWrench } from '@fortawesome/free-solid-svg-icons/faScrewdriverWrench'
import { faSeedling } from '@fortawesome/free-solid-svg-icons/faSeedling'
import { faShapes } from '@fortawesome/free-solid-svg-icons/faShapes'
import { faShareNodes } from '@fortawesome/free-solid-svg-icons/faShareNodes'
import { faShield } from '@fortawesome/free-solid-svg-icons/faShield'
import { faShieldHalved } from '@fortawesome/free-solid-svg-icons/faShieldHalved'
import { faShieldHeart } from '@fortawesome/free-solid-svg-icons/faShieldHeart'
import { faShirt } from '@fortawesome/free-solid-svg-icons/faShirt'
import { faSignature } from '@fortawesome/free-solid-svg-icons/faSignature'
import { faSitemap } from '@fortawesome/free-solid-svg-icons/faSitemap'
import { faSliders } from '@fortawesome/free-solid-svg-icons/faSliders'
import { faSoap } from '@fortawesome/free-solid-svg-icons/faSoap'
import { faSpinner } from '@fortawesome/free-solid-svg-icons/faSpinner'
import { faSprayCanSparkles } from '@fortawesome/free-solid-svg-icons/faSprayCanSparkles'
import { faSquareCheck } from '@fortawesome/free-solid-svg-icons/faSquareCheck'
import { faStaffSnake } from '@fortawesome/free-solid-svg-icons/faStaffSnake'
import { faStamp } from '@fortawesome/free-solid-svg-icons/faStamp'
import { faStar } from '@fortawesome/free-solid-svg-icons/faStar'
import { faStethoscope } from '@fortawesome/free-solid-svg-icons/faStethoscope'
import { faStop } from '@fortawesome/free-solid-svg-icons/faStop'
import { faStore } from '@fortawesome/free-solid-svg-icons/faStore'
import { faSun } from '@fortawesome/free-solid-svg-icons/faSun'
import { faTag } from '@fortawesome/free-solid-svg-icons/faTag'
import { faThumbsUp } from '@fortawesome/free-solid-svg-icons/faThumbsUp'
import { faThumbtack } from '@fortawesome/free-solid-svg-icons/faThumbtack'
import { faTicket } from '@fortawesome/free-solid-svg-icons/faTicket'
import { faToolbox } from '@fortawesome/free-solid-svg-icons/faToolbox'
import { faTrashCan } from '@fortawesome/free-solid-svg-icons/faTrashCan'
import { faTriangleExclamation } from '@fortawesome/free-solid-svg-icons/faTriangleExclamation'
import { faTruckFast } from '@fortawesome/free-solid-svg-icons/faTruckFast'
import { faTruckMedical } from '@fortawesome/free-solid-svg-icons/faTruckMedical'
import { faUmbrella } from '@fortawesome/free-solid-svg-icons/faUmbrella'
import { faUnlock } from '@fortawesome/free-solid-svg-icons/faUnlock'
import { faUser } from '@fortawesome/free-solid-svg-icons/faUser'
import { faUserCheck } from '@fortawesome/free-solid-svg-icons/faUserCheck'
import { faUserGroup } from '@fortawesome/free-solid-svg-icons/faUserGroup'
import { faUserLock } from '@fortawesome/free-solid-svg-icons/faUserLock'
import { faUserNurse } from '@fortawesome/free-solid-svg-icons/faUserNurse'
import { faUserPen } from '@fortawesome/free-solid-svg-icons/faUserPen'
import { faUserSecret } from '@fortawesome/free-solid-svg-icons/faUserSecret'
import { faUserShield } from '@fortawesome/free-solid-svg-icons/faUserShield'
import { faUserSlash } from '@fortawesome/free-solid-svg-icons/faUserSlash'
import { faUsers } from '@fortawesome/free-solid-svg-icons/faUsers'
import { faUserTie } from '@fortawesome/free-solid-svg-icons/faUserTie'
import { faVideo } from '@fortawesome/free-solid-svg-icons/faVideo'
import { faVolumeHigh } from '@fortawesome/free-solid-svg-icons/faVolumeHigh'
import { faWallet } from '@fortawesome/free-solid-svg-icons/faWallet'
import { faWandMagicSparkles } from '@fortawesome/free-solid-svg-icons/faWandMagicSparkles'
import { faWifi } from '@fortawesome/free-solid-svg-icons/faWifi'
import { faWind } from '@fortawesome/free-solid-svg-icons/faWind'
import { faXmark } from '@fortawesome/free-solid-svg-icons/faXmark'
import { faYenSign } from '@fortawesome/free-solid-svg-icons/faYenSign'
import { alipay, apple, qq, weixin } from './brand-glyphs'

/** Every icon that the screens name. One import each, so that a build carries no other glyph. */
export const GLYPHS = {
  'arrow-down': faArrowDown,
  'arrow-left': faArrowLeft,
  'arrow-left-long': faArrowLeftLong,
  'arrow-rotate-left': faArrowRotateLeft,
  'arrow-up': faArrowUp,
  award: faAward,
  baby: faBaby,
  'bag-shopping': faBagShopping,
  ban: faBan,
  'basket-shopping': faBasketShopping,
  bed: faBed,
  bell: faBell,
  'bell-slash': faBellSlash,
  blender: faBlender,
  bolt: faBolt,
  book: faBook,
  'book-open': faBookOpen,
  bookmark: faBookmark,
  box: faBox,
  'box-archive': faBoxArchive,
  'box-open': faBoxOpen,
  'briefcase-medical': faBriefcaseMedical,
  broom: faBroom,
  brush: faBrush,
  bucket: faBucket,
  building: faBuilding,
  'building-columns': faBuildingColumns,
  bullhorn: faBullhorn,
  calendar: faCalendar,
  'calendar-check': faCalendarCheck,
  'calendar-day': faCalendarDay,
  'calendar-week': faCalendarWeek,
  camera: faCamera,
  'cart-shopping': faCartShopping,
  certificate: faCertificate,
  'champagne-glasses': faChampagneGlasses,
  'chart-column': faChartColumn,
  'chart-line': faChartLine,
  'chart-pie': faChartPie,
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
  city: faCity,
  clapperboard: faClapperboard,
  'clipboard-check': faClipboardCheck,
  'clipboard-list': faClipboardList,
  clock: faClock,
  'clock-rotate-left': faClockRotateLeft,
  'cloud-sun': faCloudSun,
  'code-branch': faCodeBranch,
  coins: faCoins,
  comments: faComments,
  compass: faCompass,
  copy: faCopy,
  'credit-card': faCreditCard,
  crosshairs: faCrosshairs,
  crown: faCrown,
  desktop: faDesktop,
  'diagram-project': faDiagramProject,
  download: faDownload,
  droplet: faDroplet,
  dumbbell: faDumbbell,
  'earth-asia': faEarthAsia,
  ellipsis: faEllipsis,
  envelope: faEnvelope,
  expand: faExpand,
  eye: faEye,
  'eye-slash': faEyeSlash,
  'face-frown': faFaceFrown,
  'face-smile': faFaceSmile,
  fan: faFan,
  'file-audio': faFileAudio,
  'file-circle-question': faFileCircleQuestion,
  'file-contract': faFileContract,
  'file-import': faFileImport,
  'file-invoice': faFileInvoice,
  'file-invoice-dollar': faFileInvoiceDollar,
  'file-lines': faFileLines,
  'file-medical': faFileMedical,
  'file-pdf': faFilePdf,
  'file-powerpoint': faFilePowerpoint,
  'file-word': faFileWord,
  grip: faGrip,
  heading: faHeading,
  link: faLink,
  'list-ol': faListOl,
  paperclip: faPaperclip,
  paragraph: faParagraph,
  'quote-left': faQuoteLeft,
  rocket: faRocket,
  'thumbs-up': faThumbsUp,
  'share-nodes': faShareNodes,
  film: faFilm,
  unlock: faUnlock,
  'file-shield': faFileShield,
  'file-signature': faFileSignature,
  fingerprint: faFingerprint,
  fire: faFire,
  flag: faFlag,
  flask: faFlask,
  folder: faFolder,
  'folder-open': faFolderOpen,
  'gauge-high': faGaugeHigh,
  gavel: faGavel,
  gear: faGear,
  gift: faGift,
  globe: faGlobe,
  'graduation-cap': faGraduationCap,
  hand: faHand,
  'hand-holding-dollar': faHandHoldingDollar,
  'hand-holding-heart': faHandHoldingHeart,
  'handshake-angle': faHandshakeAngle,
  headset: faHeadset,
  heart: faHeart,
  'heart-pulse': faHeartPulse,
  hospital: faHospital,
  'hourglass-half': faHourglassHalf,
  house: faHouse,
  'house-chimney': faHouseChimney,
  'house-medical': faHouseMedical,
  'id-card': faIdCard,
  image: faImage,
  images: faImages,
  inbox: faInbox,
  key: faKey,
  'kitchen-set': faKitchenSet,
  'layer-group': faLayerGroup,
  leaf: faLeaf,
  list: faList,
  'list-check': faListCheck,
  'list-ul': faListUl,
  'location-arrow': faLocationArrow,
  'location-crosshairs': faLocationCrosshairs,
  'location-dot': faLocationDot,
  lock: faLock,
  'magnifying-glass': faMagnifyingGlass,
  map: faMap,
  'map-location-dot': faMapLocationDot,
  medal: faMedal,
  message: faMessage,
  microphone: faMicrophone,
  'microphone-slash': faMicrophoneSlash,
  minus: faMinus,
  'mobile-screen-button': faMobileScreenButton,
  'money-bill-transfer': faMoneyBillTransfer,
  'money-check-dollar': faMoneyCheckDollar,
  moon: faMoon,
  newspaper: faNewspaper,
  'notes-medical': faNotesMedical,
  palette: faPalette,
  pause: faPause,
  'paper-plane': faPaperPlane,
  pen: faPen,
  'people-group': faPeopleGroup,
  percent: faPercent,
  'person-cane': faPersonCane,
  'person-walking': faPersonWalking,
  phone: faPhone,
  'phone-slash': faPhoneSlash,
  'phone-volume': faPhoneVolume,
  'photo-film': faPhotoFilm,
  play: faPlay,
  plus: faPlus,
  'pump-soap': faPumpSoap,
  qrcode: faQrcode,
  receipt: faReceipt,
  'rectangle-ad': faRectangleAd,
  repeat: faRepeat,
  'right-from-bracket': faRightFromBracket,
  'right-left': faRightLeft,
  robot: faRobot,
  rotate: faRotate,
  route: faRoute,
  'satellite-dish': faSatelliteDish,
  'scale-balanced': faScaleBalanced,
  'screwdriver-wrench': faScrewdriverWrench,
  seedling: faSeedling,
  shapes: faShapes,
  shield: faShield,
  'shield-halved': faShieldHalved,
  'shield-heart': faShieldHeart,
  shirt: faShirt,
  signature: faSignature,
  sitemap: faSitemap,
  soap: faSoap,
  spinner: faSpinner,
  sliders: faSliders,
  'spray-can-sparkles': faSprayCanSparkles,
  'square-check': faSquareCheck,
  'staff-snake': faStaffSnake,
  stamp: faStamp,
  star: faStar,
  stethoscope: faStethoscope,
  stop: faStop,
  store: faStore,
  sun: faSun,
  tag: faTag,
  thumbtack: faThumbtack,
  ticket: faTicket,
  toolbox: faToolbox,
  'trash-can': faTrashCan,
  'triangle-exclamation': faTriangleExclamation,
  'truck-fast': faTruckFast,
  'truck-medical': faTruckMedical,
  umbrella: faUmbrella,
  user: faUser,
  'user-check': faUserCheck,
  'user-group': faUserGroup,
  'user-lock': faUserLock,
  'user-nurse': faUserNurse,
  'user-pen': faUserPen,
  'user-secret': faUserSecret,
  'user-shield': faUserShield,
  'user-slash': faUserSlash,
  'user-tie': faUserTie,
  users: faUsers,
  video: faVideo,
  'volume-high': faVolumeHigh,
  wallet: faWallet,
  'wand-magic-sparkles': faWandMagicSparkles,
  wifi: faWifi,
  wind: faWind,
  xmark: faXmark,
  'yen-sign': faYenSign,
  alipay,
  apple,
  qq,
  weixin,
} as const

export type IconName = keyof typeof GLYPHS
