import {
  arriveAt,
  choose,
  failRead,
  press,
  pressTwice,
  retry,
  see,
  seeFailure,
  told,
} from '@test/gestures'
import { renderApp } from '@test/render-app'
import { act, screen, waitFor } from '@testing-library/react-native'
import { launchImageLibraryAsync } from 'expo-image-picker'
import { dismissActiveDialog } from '@/core/dialogs/dialog-bus'

jest.mock('@/device/upload/form-data-file', () => ({
  createFormDataFile: async (_: string, name: string, type: string) =>
    new File([mockPicture], name, { type }),
}))
const mockPicture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

const login = { role: 'family', phone: '13800000001' } as const
const REVIEWED = 1
const UNREVIEWED = 3
const SCORES = ['响应速度', '服务专业性', '售后保障', '价格透明度']

const pick = (...uris: string[]) =>
  jest.mocked(launchImageLibraryAsync).mockResolvedValueOnce({
    canceled: false,
    assets: uris.map((uri) => ({ uri, mimeType: 'image/png', width: 1, height: 1 })),
  })

async function addPhotos() {
  await press('添加图片')
  // The notice shows only the first time.
  const notice = screen.queryByText('权限说明')
  if (notice) await press('确定')
}

/** Keeps photos on their way until told; `sent` names all that is posted. */
function slowUploads() {
  const answer = globalThis.fetch
  let arrive = () => {}
  const line = new Promise<void>((resolve) => (arrive = resolve))
  const sent: string[] = []
  globalThis.fetch = async (input, init) => {
    const path = new URL(String(input), 'http://localhost').pathname
    if (init?.method === 'POST') sent.push(path)
    if (path === '/api/v1/upload') await line
    return answer(input, init)
  }
  return { sent, arrive }
}

afterEach(() => act(async () => dismissActiveDialog()))

test('a review waits for its photos and comes back as it was written', async () => {
  const { levers } = await renderApp(`/family/order-detail?id=${UNREVIEWED}`, { login })
  await press('评价')
  await screen.findByText('点击星级')
  await press('提交评价')
  await told('请先对护工服务进行星级评分')
  await press('态度差', 'checkbox')
  await choose('护工服务评价 5 星')
  await press('清洁到位', 'checkbox')
  await press('准时上门', 'checkbox')
  await press('提交评价')
  await told('请完成平台服务的分项星级评分')
  for (const label of SCORES) await choose(`${label} 4 星`)

  pick('file:///a.PNG', 'blob:http://localhost.example/b')
  const { sent, arrive } = slowUploads()
  await addPhotos()
  await waitFor(() => expect(sent).toEqual(['/api/v1/upload']))
  await pressTwice('提交评价')
  expect(sent).toEqual(['/api/v1/upload'])
  arrive()
  await told('感谢您的评价', '好的')
  expect(sent).toEqual(['/api/v1/upload', '/api/v1/upload', '/api/v1/reviews'])

  const review = levers.records('order_reviews').at(-1)
  expect(review).toMatchObject({
    order_id: UNREVIEWED,
    caregiver_star: 5,
    tags: ['清洁到位', '准时上门'],
  })
  expect(review).toHaveProperty('images.length', 2)
  await arriveAt('/family/order-detail')
  await screen.findByText('已评价')
})

test('a lost upload stops the review, which says so', async () => {
  const { levers } = await renderApp(`/review-edit?type=service&orderId=${UNREVIEWED}`, { login })
  await screen.findByText('点击星级')
  await choose('护工服务评价 4 星')
  for (const label of SCORES) await choose(`${label} 4 星`)
  levers.planFault({ path: '/api/v1/upload', status: 413, body: { error: '图片过大' }, times: 2 })
  pick('file:///a.jpg')
  await addPhotos()
  await told('图片过大')
  pick('file:///a.jpg')
  const { arrive } = slowUploads()
  await addPhotos()
  await press('提交评价')
  arrive()
  await told('图片过大')
  expect(levers.records('order_reviews')).toHaveLength(2)
  // The missing words stop nobody who goes on without them.
  await press('提交评价')
  await told('感谢您的评价', '好的')
  expect(levers.records('order_reviews')).toHaveLength(3)
})

test('a written review is only read', async () => {
  const path = `/review-edit?type=service&readOnly=1&orderId=${REVIEWED}`
  const { levers } = await renderApp(path, { login })
  await screen.findByText('护工服务评价')
  expect(screen.getByText('官方回复')).toBeTruthy()
  expect(screen.queryByText('提交评价')).toBeNull()
  screen.unmount()
  expect(levers.records('order_reviews')).toHaveLength(2)
  await renderApp(path, {
    login,
    before: ({ levers }) =>
      levers.changeRecord({ name: 'order_reviews', id: 1, changes: { is_hidden: true } }),
  })
  await screen.findByText('该评价已被平台隐藏')
  expect(screen.queryByText('官方回复')).toBeNull()
})

test.each(['0', '-3', 'x', '../7'])('no review is asked for with the order "%s"', async (id) => {
  await renderApp(`/review-edit?type=service&readOnly=1&orderId=${encodeURIComponent(id)}`, {
    login,
  })
  await screen.findByText('暂无评价')
})

test('a review that cannot be read is not called none', async () => {
  await renderApp(`/review-edit?type=service&readOnly=1&orderId=${REVIEWED}`, {
    login,
    before: (backend) => failRead(backend, '/api/v1/reviews/order'),
  })
  await seeFailure()
  expect(screen.queryByText('暂无评价')).toBeNull()
  await retry()
  await see('官方回复')
})
