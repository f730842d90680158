export const RELATIONS = [
  { key: 'self', label: '本人' },
  { key: 'child', label: '子女' },
  { key: 'spouse', label: '配偶' },
  { key: 'other', label: '其他' },
] as const
