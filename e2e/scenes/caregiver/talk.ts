import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/caregiver/order-chat?id=4' },
  {
    path: '/caregiver/order-chat?id=4',
    note: 'incoming call',
    stage: (levers) => levers.ringCaregiver({ orderId: 4 }),
  },
  {
    path: '/caregiver/order-chat?id=4',
    note: 'accepted call',
    stage: (levers) => levers.ringCaregiver({ orderId: 4 }),
    steps: tap('接听'),
  },
  { path: '/caregiver/chat', reads: false },
  { path: '/caregiver/chat', note: 'handed on', steps: tap('转人工') },
  { path: '/caregiver/support' },
  { path: '/caregiver/support', note: 'list', steps: tap('返回工单列表') },
  { path: '/caregiver/support', note: 'guest', as: null },
]
