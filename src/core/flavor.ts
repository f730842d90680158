/** Which of the two phone apps this build is. Fixed at build time. */
export const IS_CAREGIVER = process.env.EXPO_PUBLIC_APP_FLAVOR === 'caregiver'
/** @public */
export const IS_FAMILY = !IS_CAREGIVER
/** @public */
export const APP_FLAVOR = IS_CAREGIVER ? 'caregiver' : 'family'

export const FLAVOR_FEATURES = {
  payment: IS_FAMILY,
  socialLogin: IS_FAMILY,
}
