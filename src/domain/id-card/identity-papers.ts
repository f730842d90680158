/** Papers of a caregiver's file that say who she is, and nothing about what she has learned. */
export const IDENTITY_PAPERS = [
  '身份证人像面',
  '身份证国徽面',
  '身份证人像面照片',
  '身份证国徽面照片',
  '银行卡信息',
]
