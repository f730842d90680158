import { failRead, gone, press, retry, see, textIn, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

const SOURCE = '/api/v1/regions'

async function pick(...names: string[]) {
  for (const name of names) await press(`地区选项 ${name}`)
}

async function open() {
  const backend = await renderConsole('/admin/region-demo')
  await see('省级节点 34 项 · 港澳台 3 项（台湾省、香港特别行政区、澳门特别行政区）')
  return backend
}

test('a choice ends at its depth, at a leaf, or at a folded municipality', async () => {
  await open()
  expect(screen.getAllByText('（未选择）')).toHaveLength(3)
  await press('请选择省份')
  await pick('四川省')
  await see('四川省 (510000)')

  await press('请选择省 / 市')
  await pick('北京市')
  await see('市辖区 (110100)')
  await press('北京市')
  await see('已选：北京市')
  await pick('重庆市')
  await see('市级（市辖区 / 县）')
  await pick('县')
  await see('县 (500200)')

  await press('请选择省 / 市 / 区县')
  await pick('上海市')
  await see('黄浦区')
  expect(screen.queryByText(/^市(级（.*)?$/)).toBeNull()
  await pick('黄浦区')
  await press('上海市 / 黄浦区')
  await pick('香港特别行政区')
  await see('香港特别行政区 (810000)')
  expect(screen.queryByText('黄浦区 (310101)')).toBeNull()
})

test('the search filters what is loaded; closing keeps the value, which opens from the cache', async () => {
  const backend = await open()
  await press('请选择省 / 市 / 区县')
  await see('四川省')
  expect(screen.getAllByText('请先选择上级')).toHaveLength(2)
  type('地区关键字搜索', ' 四川 ')
  await gone('河北省')
  expect(screen.getAllByText('无匹配项')).toHaveLength(2)
  await pick('四川省')
  expect(textIn('地区关键字搜索')).toBe('')
  await pick('成都市', '武侯区')

  await press('刷新')
  await press('四川省 / 成都市 / 武侯区')
  await pick('河北省')
  await see('石家庄市')
  await press('关闭地区选择')
  backend.levers.planFault({ path: SOURCE, status: 500, times: 9 })
  await press('四川省 / 成都市 / 武侯区')
  expect(screen.getByText('已选：四川省 / 成都市 / 武侯区')).toBeTruthy()
  expect(screen.getByText('锦江区')).toBeTruthy()
})

test('a failed level shows in its column, and a late one is dropped', async () => {
  const backend = await open()
  failRead(backend, SOURCE)
  await press('请选择省 / 市')
  await see('加载失败，请检查网络')
  await retry()
  await see('四川省')

  failRead(backend, SOURCE)
  await pick('四川省')
  await see('加载失败，请检查网络')
  await retry()
  await see('请先选择上级')

  // The late answer would have ended the choice, had it come in time.
  const { fetch } = globalThis
  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  globalThis.fetch = async (input, init) => {
    if (String(input).endsWith('parent=110000')) await held
    return fetch(input, init)
  }
  await pick('北京市', '四川省')
  release()
  await pick('绵阳市')
  await see('绵阳市 (510700)')
})
