import { createBackend } from '@backend/backend'
import { clientOf } from '@backend/client'
import { answer, press, see, told } from '@test/gestures'
import { renderApp, renderConsole } from '@test/render-app'
import { fireEvent, screen, within } from 'expo-router/testing-library'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const login = { role: 'caregiver', phone: '13800000104' } as const

/** The course task is the newest, and stands first. */
const onCourseTask = async (name: string) =>
  void fireEvent.press((await screen.findAllByLabelText(name))[0]!)

// One story, in steps that each fit a test's time.
describe('a freeze', () => {
  const backend = createBackend({ levers: true })
  backend.levers.setCaregiver({ phone: login.phone, isOnline: true })

  async function openMonitor() {
    await renderConsole('/branch/review', 'chengdu', { backend })
    await press(/考核学堂/, 'tab')
    await press('学习监控', 'tab')
  }
  async function grabOrder() {
    await renderApp('/caregiver/order-execute?id=5', { backend, login })
    await press('立即抢单')
    await press('确认接单')
  }

  test('follows a reminder, shows among the members, and is told to her', async () => {
    await openMonitor()
    await onCourseTask('催办')
    await answer('确认催办')
    await see(/已提醒 [1-9]\d* 名护工/)
    await onCourseTask('冻结')
    await answer('确认冻结')
    await see('已冻结')
    await onCourseTask('明细')
    await see('接单已冻结')
    const { body } = await clientOf(backend, login)('GET', '/api/v1/caregiver/notifications')
    expect(body.slice(0, 2)).toMatchObject([{ title: '接单权限已冻结' }, { title: '学习任务提醒' }])
  })

  test('keeps her from an order, naming the task', async () => {
    await grabOrder()
    await see(/学习任务「压疮预防专项培训」/)
  })

  test('is lifted for her alone', async () => {
    await openMonitor()
    await onCourseTask('明细')
    await see('赵敏华')
    const rows = screen.UNSAFE_root.findAll(
      ({ type, props }) => `${type}` === 'View' && props.role === 'row',
    )
    const hers = within(rows.find((row) => within(row).queryByText('赵敏华'))!)
    fireEvent.press(hers.getByRole('button', { name: '解冻' }))
    await told('将恢复赵敏华（未开始）因本任务被冻结的接单权限。确认恢复？', '确认恢复')
    await see('已恢复')
    await see('接单已冻结')
  })

  test('and she takes the order', async () => {
    await grabOrder()
    await see('待出发 / 导航中')
  })
})
