import { type Scene, tap } from '../../screens/scene'

const RECORDINGS = '/admin/call-recordings'

export const scenes: Scene[] = [
  {
    path: RECORDINGS,
    empty: true,
    stage: (levers) => levers.failConnection({ service: 'voice', status: 'auth_failed' }),
  },
  {
    path: RECORDINGS,
    note: 'services',
    steps: (page) => page.getByRole('tab', { name: '服务录音' }).click(),
  },
  { path: '/branch/call-recordings' },
  { path: '/admin/call-settings' },
  { path: '/admin/call-settings', note: 'tested', steps: tap('测试录制配置') },
  {
    path: '/admin/ai-config',
    note: 'pictures',
    stage(levers) {
      const changes = { planned: 6, startedAt: Date.now() - 60_000 }
      levers.changeRecord({ name: 'picture_batches', id: 1, changes })
    },
    steps: tap('测试连接（真实生成一张）'),
  },
]
