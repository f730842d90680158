export const QUESTION_DIFFICULTIES = [
  { key: 'easy', label: '简单' },
  { key: 'medium', label: '中等' },
  { key: 'hard', label: '困难' },
] as const

export const difficultyLabel = (difficulty?: string | null) =>
  QUESTION_DIFFICULTIES.find(({ key }) => key === difficulty)?.label ?? '中等'
