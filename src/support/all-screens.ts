// One script for the screens of chat and support, in both apps.

export { AboutPage } from './about/about-screen'
export { CaregiverChatScreen, FamilyChatScreen } from './assistant/ai-chat-screen'
export { FamilyComplaintsScreen } from './complaints/complaints-screen'
export { OrderChatScreen } from './order-chat/order-chat-screen'
export { CgSupportScreen, FamilySupportScreen } from './tickets/support-screens'
export { IncomingCalls } from './voice-call/incoming-calls'
