import {
  answerWithLoginPage,
  failRead,
  press,
  retry,
  see,
  seeFailure,
  textIn,
  type,
} from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

const PATH = '/api/v1/family/invoices'
const login = { role: 'family', phone: '13800000002' } as const
const EMPTY = '暂无发票抬头，点击右上角新增'

async function refused(text: string) {
  await press('保存抬头')
  expect(await screen.findByText(text)).toBeTruthy()
  await press('确定')
}

test('a company needs its tax number; what was typed stays until it is saved', async () => {
  const { levers } = await renderApp('/family/invoices', { login })
  await screen.findByText(EMPTY)
  await press('+ 新增')
  await refused('请填写发票抬头')
  await press('企业抬头', 'radio')
  type('发票抬头', ' 锦江养老服务部 ')
  type('税号', '  ')
  await refused('企业抬头请填写税号')
  type('税号', '91510104MA6C0000X1')
  levers.planFault({ path: PATH, method: 'POST', status: 400, body: { error: '税号有误' } })
  await refused('税号有误')
  answerWithLoginPage({ levers }, PATH, 'POST')
  await refused('保存失败')

  await press('取消')
  await press('+ 新增')
  expect(textIn('税号')).toBe('91510104MA6C0000X1')
  await press('保存抬头')
  expect(await screen.findByText('企业抬头 ｜ 税号 91510104MA6C0000X1')).toBeTruthy()
  expect(screen.getByText('锦江养老服务部')).toBeTruthy()

  await press('+ 新增')
  expect([textIn('发票抬头'), textIn('税号')]).toEqual(['', ''])
  await press('个人抬头', 'radio')
  type('发票抬头', '周建国')
  await press('保存抬头')
  await screen.findByText('周建国')
  expect(levers.records('invoice_headers')).toMatchObject([{ type: 'company' }, { tax_no: '' }])
})

test('a header is deleted after a question, and a refusal is told', async () => {
  const { levers } = await renderApp('/family/invoices', { login })
  await press('+ 新增')
  type('发票抬头', '周建国')
  await press('保存抬头')
  levers.planFault({ path: `${PATH}/1`, method: 'DELETE', status: 400 })
  await press('删除周建国')
  expect(screen.getByText('确认删除该发票抬头？')).toBeTruthy()
  await press('删除')
  await screen.findByText('操作失败')
  await press('确定')
  expect(screen.getByText('周建国')).toBeTruthy()
  await press('删除周建国')
  await press('删除')
  await screen.findByText(EMPTY)
})

test('headers that cannot be read are not called none', async () => {
  await renderApp('/family/invoices', { login, before: (backend) => failRead(backend, PATH) })
  await seeFailure()
  expect(screen.queryByText(EMPTY)).toBeNull()
  await retry()
  await see(EMPTY)
})
