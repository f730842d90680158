export const GENDERS = [
  { key: 'male', label: '男' },
  { key: 'female', label: '女' },
  { key: 'unknown', label: '保密' },
] as const

export const RELATIONS = [
  { key: 'self', label: '本人' },
  { key: 'child', label: '子女' },
  { key: 'spouse', label: '配偶' },
  { key: 'other', label: '其他' },
] as const

/** Of a nickname and of a signature. */
export const MOST_CHARACTERS = 30
