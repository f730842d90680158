import { type Scene, tap } from '../../screens/scene'

const CENTRE = { path: '/caregiver/learning' }
const EXAM = { path: '/caregiver/study-exam?taskId=1' }
const FAILED = '13800000103'
const PASSED = '13800000104'

export const scenes: Scene[] = [
  CENTRE,
  { ...CENTRE, note: 'failed exam', as: FAILED },
  { ...CENTRE, note: 'no tasks', as: '13800000102' },
  { ...CENTRE, note: 'leaderboard', as: PASSED, steps: tap('学习达人榜') },
  EXAM,
  { ...EXAM, note: 'answering', steps: tap('开始考试') },
  { ...EXAM, note: 'handing in', steps: tap('开始考试', '交卷') },
  { ...EXAM, note: 'not passed', as: FAILED },
  { ...EXAM, note: 'passed', as: PASSED },
  { path: '/caregiver/exams', empty: true },
  {
    path: '/caregiver/exams',
    note: 'completed',
    steps: (page) => page.getByRole('tab', { name: '已完成' }).click(),
  },
]
