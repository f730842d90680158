import { faArrowLeft } from '@fortawesome/free-solid-svg-icons/faArrowLeft'
import { faArrowLeftLong } from '@fortawesome/free-solid-svg-icons/faArrowLeftLong'
import { faCalendar } from '@fortawesome/free-solid-svg-icons/faCalendar'
import { faCheck } from '@fortawesome/free-solid-svg-icons/faCheck'
import { faChevronRight } from '@fortawesome/free-solid-svg-icons/faChevronRight'
import { faCircleCheck } from '@fortawesome/free-solid-svg-icons/faCircleCheck'
import { faCircleExclamation } from '@fortawesome/free-solid-svg-icons/faCircleExclamation'
import { faCircleInfo } from '@fortawesome/free-solid-svg-icons/faCircleInfo'
import { faClock } from '@fortawesome/free-solid-svg-icons/faClock'
import { faClockRotateLeft } from '@fortawesome/free-solid-svg-icons/faClockRotateLeft'
import { faCompass } from '@fortawesome/free-solid-svg-icons/faCompass'
import { faImage } from '@fortawesome/free-solid-svg-icons/faImage'
import { faInbox } from '@fortawesome/free-solid-svg-icons/faInbox'
import { faMinus } from '@fortawesome/free-solid-svg-icons/faMinus'
import { faPlus } from '@fortawesome/free-solid-svg-icons/faPlus'
import { faSeedling } from '@fortawesome/free-solid-svg-icons/faSeedling'
import { faTriangleExclamation } from '@fortawesome/free-solid-svg-icons/faTriangleExclamation'
import { faUserLock } from '@fortawesome/free-solid-svg-icons/faUserLock'
import { faXmark } from '@fortawesome/free-solid-svg-icons/faXmark'

/** Every icon that the screens name. One import each, so that a build carries no other glyph. */
export const GLYPHS = {
  'arrow-left': faArrowLeft,
  'arrow-left-long': faArrowLeftLong,
  calendar: faCalendar,
  check: faCheck,
  'chevron-right': faChevronRight,
  'circle-check': faCircleCheck,
  'circle-exclamation': faCircleExclamation,
  'circle-info': faCircleInfo,
  'clock-rotate-left': faClockRotateLeft,
  clock: faClock,
  compass: faCompass,
  image: faImage,
  inbox: faInbox,
  minus: faMinus,
  plus: faPlus,
  seedling: faSeedling,
  'triangle-exclamation': faTriangleExclamation,
  'user-lock': faUserLock,
  xmark: faXmark,
} as const

export type IconName = keyof typeof GLYPHS
