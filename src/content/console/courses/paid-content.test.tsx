import { MINUTE } from '@backend/core/clock'
import {
  choose,
  failRead,
  gone,
  press,
  retry,
  see,
  seeFailure,
  seeField,
  textIn,
  tick,
  told,
  type,
} from '@test/gestures'
import { phoneFile } from '@test/phone'
import { renderConsole } from '@test/render-app'
import { launchImageLibraryAsync } from 'expo-image-picker'
import { act, fireEvent, screen, waitFor } from 'expo-router/testing-library'
import { localStore } from '@/core/storage/local-store'

beforeEach(() => localStore.set('perm_notice_library', '1'))

const TURNING = '卧床老人翻身与压疮预防'
const UPLOAD = '/api/v1/upload'
const CONFIRM = '我已检查，排版合格，可以上架'

type Backend = Awaited<ReturnType<typeof renderConsole>>
type Stored = { cover: string; status: string; items: { title: string }[]; rich_content: object[] }

const stored = ({ levers }: Backend) => levers.records('video_courses').at(-1) as unknown as Stored

/** Presses a button that opens the library, in which the user picks this file, or none. */
async function pick(button: string, fileName?: string) {
  const mimeType = fileName?.endsWith('.mp4') ? 'video/mp4' : 'image/png'
  const assets = fileName ? [{ uri: phoneFile(fileName, fileName), fileName, mimeType }] : null
  jest.mocked(launchImageLibraryAsync).mockResolvedValueOnce({ assets } as never)
  await press(button)
}

/** Holds uploads back until the function runs that it gives. */
function holdUploads() {
  const { fetch } = globalThis
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  globalThis.fetch = async (input, init) => {
    if (String(input).endsWith(UPLOAD)) await held
    return fetch(input, init)
  }
  return () => act(async () => release())
}

const picturesAt = (address: RegExp) =>
  screen.UNSAFE_root.findAll(
    ({ type, props }) => `${type}` === 'Image' && address.test(props.source?.uri),
  )

const shown = (address: RegExp) =>
  waitFor(() => picturesAt(address).at(-1) ?? Promise.reject(new Error(`No ${address}`)))

async function editTurning() {
  const backend = await renderConsole('/admin/paid-content')
  await see(TURNING)
  await see('总部内容（可编辑）')
  await act(async () => fireEvent.press(screen.getAllByRole('button', { name: '编辑' })[0]!))
  await seeField('标题')
  return backend
}

test('a failed cover and a cancelled or failed replacement leave the course as it was', async () => {
  const backend = await editTurning()
  const before = stored(backend)
  backend.levers.planFault({ path: UPLOAD, status: 500, times: 2 })
  await pick('点击更换', 'cover.png')
  await told('封面上传失败')
  await pick('更换视频')
  await pick('更换视频', 'new.mp4')
  await told('上传失败')
  await see('翻身三步')

  await press('保存草稿')
  await see('本次保存 2 个视频')
  expect(stored(backend)).toMatchObject({
    cover: before.cover,
    items: before.items,
    status: 'draft',
  })
})

test('a save waits for every upload, and what was typed meanwhile stays', async () => {
  const backend = await editTurning()
  const release = holdUploads()
  await pick('图片', 'body.png')
  await screen.findByPlaceholderText('图片说明（选填）')
  await press('保存草稿')
  await told('素材仍在上传中，请稍候再保存')
  await pick('更换视频', 'new.mp4')
  await see(/上传中 .*（50%）/)
  type('图片说明（选填）', '侧卧位')
  await press('上移第 5 块图片')

  await release()
  await gone('取消上传')
  await shown(/storage\/upload/)
  await press('保存草稿')
  await see('已更新')
  const { items, rich_content } = stored(backend)
  expect(items.map(({ title }) => title).slice(0, 2)).toEqual(['new.mp4', '每天的检查'])
  expect(rich_content[3]).toEqual({
    kind: 'image',
    src: expect.stringMatching(/^\/api\/v1\/public-files\//),
    caption: '侧卧位',
  })
})

test("one course's uploads never reach the next", async () => {
  const backend = await editTurning()
  const release = holdUploads()
  await pick('点击更换', 'cover.png')
  await pick('图片', 'body.png')
  await screen.findByPlaceholderText('图片说明（选填）')
  await press('取消')
  await told('放弃已填写的内容？', '放弃')
  await press('新建课程')
  await release()
  await waitFor(() =>
    expect(backend.levers.records('stored_files').filter(isUpload)).toHaveLength(2),
  )
  type('标题', '新课')
  await press('保存草稿')
  await see('已创建')
  expect(stored(backend)).toMatchObject({ cover: null, rich_content: [] })
})

const isUpload = (file: object) => /"upload\/.*\.png"/.test(JSON.stringify(file))

test('publishing takes a confirmed preview of this very content', async () => {
  const backend = await renderConsole('/admin/paid-content')
  await press('新建课程')
  await press('保存并上架')
  await press('去预览并确认上架')
  expect(screen.getByRole('checkbox', { name: CONFIRM })).toBeDisabled()
  await press(/① 标题未填写/)
  expect(screen.getByTestId('located-cover')).toBeTruthy()

  type('标题', '拍背排痰')
  await pick('点击上传文章头图', 'cover.png')
  await shown(/storage\/upload/)
  await press('段落')
  type('输入文字…', '由下向上')
  await choose('试看后收费')
  type('试看数值', '2')

  // The cover's address runs out during the editing.
  backend.levers.advanceClock(11 * MINUTE)
  await press('预览')
  const expired = await shown(/storage\/upload/)
  const address = expired.props.source.uri
  await act(async () => void fireEvent(expired, 'error'))
  await waitFor(() => expect(picturesAt(/upload/).at(-1)?.props.source.uri).not.toBe(address))
  await tick(CONFIRM)
  await press('确认无误，直接上架')
  await told('请填写单次购买价格')

  await press('关闭')
  type('单次价格（元）', '19.9')
  await press('保存并上架')
  await press('去预览并确认上架')
  await tick(CONFIRM)
  await press('确认无误，直接上架')
  await gone('保存草稿')
  expect(stored(backend)).toMatchObject({ status: 'published', price: 19.9, trial_value: 2 })
})

test("a city saves headquarters' course as its own, and deletes only that", async () => {
  await renderConsole('/branch/paid-content', 'chengdu', {
    before: (backend) => failRead(backend, '/api/v1/branch/videos'),
  })
  await seeFailure()
  await retry()
  await see('总部内容（只读）')
  expect(screen.queryByRole('button', { name: '删除' })).toBeNull()
  await press('另存为本城')
  await seeField('标题')
  type('标题', `${textIn('标题')}（成都）`)
  await press('保存草稿')
  await see('已更新')
  await see('本城内容（可编辑）')
  await see('成都')
  await press('删除')
  await told('确认删除课程《浴室防跌倒：三处小改动（成都）》吗？该操作不可恢复。', '删除')
  await gone('本城内容（可编辑）')
})
