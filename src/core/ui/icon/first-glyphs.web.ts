import { faArrowLeft } from '@fortawesome/free-solid-svg-icons/faArrowLeft'
import { faBell } from '@fortawesome/free-solid-svg-icons/faBell'
import { faBoxOpen } from '@fortawesome/free-solid-svg-icons/faBoxOpen'
import { faBroom } from '@fortawesome/free-solid-svg-icons/faBroom'
import { faBullhorn } from '@fortawesome/free-solid-svg-icons/faBullhorn'
import { faCartShopping } from '@fortawesome/free-solid-svg-icons/faCartShopping'
import { faChampagneGlasses } from '@fortawesome/free-solid-svg-icons/faChampagneGlasses'
import { faCheck } from '@fortawesome/free-solid-svg-icons/faCheck'
import { faChevronDown } from '@fortawesome/free-solid-svg-icons/faChevronDown'
import { faChevronLeft } from '@fortawesome/free-solid-svg-icons/faChevronLeft'
import { faChevronRight } from '@fortawesome/free-solid-svg-icons/faChevronRight'
import { faChevronUp } from '@fortawesome/free-solid-svg-icons/faChevronUp'
import { faCircleCheck } from '@fortawesome/free-solid-svg-icons/faCircleCheck'
import { faCircleExclamation } from '@fortawesome/free-solid-svg-icons/faCircleExclamation'
import { faCircleInfo } from '@fortawesome/free-solid-svg-icons/faCircleInfo'
import { faClipboardList } from '@fortawesome/free-solid-svg-icons/faClipboardList'
import { faDumbbell } from '@fortawesome/free-solid-svg-icons/faDumbbell'
import { faGift } from '@fortawesome/free-solid-svg-icons/faGift'
import { faHandHoldingHeart } from '@fortawesome/free-solid-svg-icons/faHandHoldingHeart'
import { faHeartPulse } from '@fortawesome/free-solid-svg-icons/faHeartPulse'
import { faHouseChimney } from '@fortawesome/free-solid-svg-icons/faHouseChimney'
import { faLocationDot } from '@fortawesome/free-solid-svg-icons/faLocationDot'
import { faLock } from '@fortawesome/free-solid-svg-icons/faLock'
import { faMagnifyingGlass } from '@fortawesome/free-solid-svg-icons/faMagnifyingGlass'
import { faMessage } from '@fortawesome/free-solid-svg-icons/faMessage'
import { faMicrophone } from '@fortawesome/free-solid-svg-icons/faMicrophone'
import { faPeopleGroup } from '@fortawesome/free-solid-svg-icons/faPeopleGroup'
import { faPersonCane } from '@fortawesome/free-solid-svg-icons/faPersonCane'
import { faShieldHalved } from '@fortawesome/free-solid-svg-icons/faShieldHalved'
import { faSquareCheck } from '@fortawesome/free-solid-svg-icons/faSquareCheck'
import { faStaffSnake } from '@fortawesome/free-solid-svg-icons/faStaffSnake'
import { faStore } from '@fortawesome/free-solid-svg-icons/faStore'
import { faTriangleExclamation } from '@fortawesome/free-solid-svg-icons/faTriangleExclamation'
import { faUser } from '@fortawesome/free-solid-svg-icons/faUser'
import { faXmark } from '@fortawesome/free-solid-svg-icons/faXmark'
import type { Glyph } from './glyph-store'
import type { IconName } from './glyphs'

/**
 * The icons of the home, a category and the common controls. All others come with the first of
 * them.
 */
export const FIRST_GLYPHS = {
  'arrow-left': faArrowLeft,
  bell: faBell,
  'box-open': faBoxOpen,
  broom: faBroom,
  bullhorn: faBullhorn,
  'cart-shopping': faCartShopping,
  'champagne-glasses': faChampagneGlasses,
  check: faCheck,
  'chevron-down': faChevronDown,
  'chevron-left': faChevronLeft,
  'chevron-right': faChevronRight,
  'chevron-up': faChevronUp,
  'circle-check': faCircleCheck,
  'circle-exclamation': faCircleExclamation,
  'circle-info': faCircleInfo,
  'clipboard-list': faClipboardList,
  dumbbell: faDumbbell,
  gift: faGift,
  'hand-holding-heart': faHandHoldingHeart,
  'heart-pulse': faHeartPulse,
  'house-chimney': faHouseChimney,
  'location-dot': faLocationDot,
  lock: faLock,
  'magnifying-glass': faMagnifyingGlass,
  message: faMessage,
  microphone: faMicrophone,
  'people-group': faPeopleGroup,
  'person-cane': faPersonCane,
  'shield-halved': faShieldHalved,
  'square-check': faSquareCheck,
  'staff-snake': faStaffSnake,
  store: faStore,
  'triangle-exclamation': faTriangleExclamation,
  user: faUser,
  xmark: faXmark,
} satisfies Partial<Record<IconName, Glyph>>
