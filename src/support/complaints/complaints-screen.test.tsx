import { see } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

test('only a closed complaint tells its result', async () => {
  const said = { order_id: 1, type: 'late_early', content: '迟到四十分钟' } as const
  await renderApp('/family/complaints', {
    login: { role: 'family', phone: '13800000001' },
    before({ levers }) {
      levers.playComplaint({ ...said, status: 'resolved', resultType: 'compensation' })
      const images = Array(5).fill('/sample/service.webp')
      const accepted = { acceptedRemark: '核实中', resultType: 'rejected', images } as const
      levers.playComplaint({ ...said, ...accepted, status: 'accepted' })
    },
  })
  for (const text of ['已结案', '补偿方案', '已受理', '核实中', '迟到早退']) await see(text)
  expect(screen.queryByText('驳回投诉')).toBeNull()
  expect(screen.getAllByLabelText(/^照片/)).toHaveLength(3)
})
