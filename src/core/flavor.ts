/** Which of the two phone apps this build is. Fixed at build time. */
export const IS_CAREGIVER = process.env.EXPO_PUBLIC_APP_FLAVOR === 'caregiver'

export const FLAVOR_FEATURES = {
  payment: !IS_CAREGIVER,
  socialLogin: !IS_CAREGIVER,
}
