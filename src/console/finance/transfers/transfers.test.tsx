import { ownerIn } from '@backend/core/orgs'
import { payChannels } from '@backend/payments/channels/channel-record'
import { failRead, gone, press, retry, see, seeField, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'

const ACCOUNT = { accountName: '成都分公司', bankName: '工商银行', accountNo: '6222000000001234' }

test('a list of transfers that could not be read is no empty one, and a row is booked once', async () => {
  const backend = await renderConsole('/branch/finance', 'chengdu-finance', {
    before: ({ transact }) =>
      transact((db) => {
        const city = { ...ownerIn(db, 1), sandbox: true }
        for (const channel of ['wechat', 'alipay'] as const) {
          db(payChannels).insert({ ...city, channel, enabled: false, values: {} })
        }
        db(payChannels).insert({ ...city, channel: 'bank', enabled: true, values: ACCOUNT })
      }),
  })
  failRead(backend, '/api/v1/branch/finance/transfers')
  await press('订单对账', 'tab')
  await see(/^待转账订单加载失败/)
  await retry()
  await see('等待银行转账')

  await press('确认到账')
  await seeField(/^银行流水号/)
  await press('确认到账')
  await see('请填写银行流水号')
  type(/^银行流水号/, 'ICBC-1')
  await press('确认到账')
  await see('已确认到账，订单已支付')
  await gone('等待银行转账')
  expect(backend.levers.records('payments').at(-1)).toMatchObject({ bank_ref: 'ICBC-1' })
})
