import { online, play, type Scene, tap } from '../../screens/scene'

const TRIP = '/caregiver/order-execute?id='

export const scenes: Scene[] = [
  { path: `${TRIP}4`, note: 'on the way' },
  { path: `${TRIP}5`, note: 'open', stage: online },
  { path: `${TRIP}4`, note: 'arrived', stage: play('arrive') },
  { path: `${TRIP}4`, note: 'starting', stage: play('arrive'), steps: tap('开始服务') },
  { path: `${TRIP}4`, note: 'in service', stage: play('arrive', 'start') },
  { path: `${TRIP}4`, note: 'reporting', stage: play('arrive', 'start'), steps: tap('子项目填报') },
  { path: `${TRIP}3`, note: 'completed' },
]
