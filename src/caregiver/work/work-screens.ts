import type { ComponentType } from 'react'
import { lazyPart } from '@/core/ui/lazy-part'
import type * as All from './all-screens'

/**
 * These screens share much: as the routes' own content, that would be part of the script which
 * every family loads on its first visit.
 */
const screen = (name: keyof typeof All) =>
  lazyPart(async (): Promise<ComponentType> => (await import('./all-screens'))[name])

export const CgFaceVerifyScreen = screen('CgFaceVerifyScreen')
export const CgHallScreen = screen('CgHallScreen')
export const CgGrabHallScreen = screen('CgGrabHallScreen')
export const CgDispatchScreen = screen('CgDispatchScreen')
export const CgAppointmentsScreen = screen('CgAppointmentsScreen')
export const CgNotificationsScreen = screen('CgNotificationsScreen')
export const CgBehaviorScoreScreen = screen('CgBehaviorScoreScreen')
export const CgCarePlansScreen = screen('CgCarePlansScreen')
export const CgInsuranceScreen = screen('CgInsuranceScreen')
export const CgListenRulesScreen = screen('CgListenRulesScreen')
export const CgMapScreen = screen('CgMapScreen')
export const CgEarningsScreen = screen('CgEarningsScreen')
export const CgOrderExecuteScreen = screen('CgOrderExecuteScreen')
