// The console inbox, as other screens and the frame show it.
export { InboxPanel } from './inbox-panel'
export type { InboxMessage } from './inbox-requests'
export { caseTargetOf } from './inbox-rules'
export { InboxTopEntry } from './inbox-top-entry'
export { useInboxBadges } from './use-inbox-badges'
export { WORK } from './work'
