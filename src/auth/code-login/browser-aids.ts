// One script for both: what they share would otherwise come with every first visit.
export { AlipayGuide } from './alipay-guide'
export { InAppBrowserNotice } from './in-app-browser-notice'
