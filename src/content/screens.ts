export { VideoContentScreen } from './courses/course-page/video-content-screen'
export { FamilyVideoList } from './courses/video-list-screen'
export { MySubscriptionScreen } from './membership/subscription-screen'
