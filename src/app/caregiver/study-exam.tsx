import { sideScreen } from '@/shell/lazy-screens'

export default sideScreen('CgStudyExamScreen')
