import { type Levers, type Scene, tap } from '../../screens/scene'

function withdrawAll(levers: Levers) {
  const name = 'hk_staff'
  for (const { id } of levers.records(name) as { id: number }[]) {
    levers.changeRecord({ name, id, changes: { status: 'off' } })
  }
}

export const scenes: Scene[] = [
  { path: '/family/hk-staff' },
  { path: '/family/hk-staff', note: 'nobody', stage: withdrawAll },
  { path: '/family/hk-staff-detail?id=1' },
  { path: '/family/hk-staff-detail?id=3', note: 'not bookable', steps: tap('暂无法预约') },
]
