import { arriveAt, failRead, press, pressTwice, retry, see, textIn, type } from '@test/gestures'
import { passCaptcha } from '@test/pass-captcha'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen } from 'expo-router/testing-library'
import { localStore } from '@/core/storage/local-store'

const login = { role: 'family', phone: '13800000002' } as const
const PAGE = '/family/verify'

async function photograph(side: string) {
  await localStore.set('perm_notice_library', '1')
  await press(`上传身份证${side}`)
  await press('从相册选择')
  await screen.findByRole('button', { name: `删除身份证${side}`, disabled: false })
}

async function readCard() {
  await photograph('人像面')
  await photograph('国徽面')
  await press('下一步：确认信息')
  await see('已自动识别 8 项，请核对并修正')
}

test('a family verifies its real name; opened again, the page says so', async () => {
  const { levers } = await renderApp(PAGE, {
    login,
    before: (backend) => failRead(backend, '/api/v1/family/me'),
  })
  await retry()
  await press('下一步：确认信息')
  await see('请先上传身份证正反面')
  await readCard()
  await see(/^证件归属：/)
  const name = textIn(/真实姓名/)
  const number = textIn(/身份证号/)

  type(/身份证号/, '510105195202082763')
  await press('下一步：手机确认')
  expect(screen.queryByText('获取验证码')).toBeNull()
  await press('提交认证')
  await see('请输入正确的18位身份证号')
  await press('上一步')
  type(/身份证号/, number)
  await press('下一步：手机确认')
  await pressTwice('提交认证')
  await see('实名认证成功')
  await arriveAt('/')
  expect(levers.records('real_names').at(-1)).toMatchObject({ name, idCardNo: number })

  act(() => router.push(PAGE))
  await see('已完成实名认证')
  await see(`${name} · 138****0002`)
})

test('an account without a phone proves one by a code', async () => {
  const backend = await renderApp(PAGE, {
    login,
    before({ levers }) {
      const id = Number(levers.signIn(login).profile?.id)
      levers.changeRecord({ name: 'accounts', id, changes: { phone: undefined } })
    },
  })
  await readCard()
  await press('下一步：手机确认')
  type('实名手机号', '13900001234')
  await press('提交认证')
  await see('请输入短信验证码')
  await press('获取验证码')
  await passCaptcha(backend)
  await see('重新发送')
  await press('上一步')
  await press('下一步：手机确认')
  await see('重新发送')
  type('验证码', /\d{6}/.exec(backend.levers.smsOutbox().at(-1)!.text)![0])
  await press('提交认证')
  await see('实名认证成功')
  expect(backend.levers.records('accounts')).toContainEqual(
    expect.objectContaining({ phone: '13900001234' }),
  )
})
