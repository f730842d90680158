import { StatusPill } from '@/core/ui/status-pill'

/** Marks the order of which the voice has just spoken. */
export const NewMark = () => <StatusPill status={{ text: '新订单', tone: 'danger', solid: true }} />
