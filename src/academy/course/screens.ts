export { CgStudyCourseScreen } from './study-course-screen'
