export { CaregiverLearningScreen } from './centre/learning-screen'
export { CgStudyExamScreen } from './exam/study-exam-screen'
export { CaregiverExamsScreen } from './records/exams-screen'
