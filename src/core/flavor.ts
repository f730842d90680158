/** Which of the two phone apps this build is. Fixed at build time. */
export const IS_CAREGIVER = process.env.EXPO_PUBLIC_APP_FLAVOR === 'caregiver'
export const IS_FAMILY = !IS_CAREGIVER
export const APP_FLAVOR = IS_CAREGIVER ? 'caregiver' : 'family'

export const FLAVOR_FEATURES = {
  payment: IS_FAMILY,
  socialLogin: IS_FAMILY,
}
