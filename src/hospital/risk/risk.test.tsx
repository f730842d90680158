import { choose, gone, press, see, seeField, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'

test('a scan raises alerts, and a handled one keeps its note', async () => {
  await renderConsole('/hospital/alerts', 'hospital-wuhou', {
    before: ({ levers }) => levers.addMedicalOrders(undefined),
  })
  await see('暂无预警记录')
  await press('执行规则扫描')
  await see('上门驳回率异常')
  await press('处置')
  type('处置记录', '已约谈')
  await press('标记忽略')
  await see('已忽略')
  await see('处置：已约谈（蒋医生）')
  await gone('处置')
})

test('the ledger counts a rejection, and an incident is recorded and reviewed', async () => {
  await renderConsole('/hospital/quality-ledger', 'hospital', {
    before({ levers }) {
      const { id } = levers.addMedicalOrder({ status: 'rejected' })
      levers.changeRecord({ name: 'medical_orders', id, changes: { patient_id: 7 } })
      levers.addMedicalOrder({})
    },
  })
  await see('上门驳回 1 单')
  await see('驳回率 50.0%')
  await press('不良事件', 'tab')
  await press('登记不良事件')
  await press('提交')
  await see('请选择不良事件类型')
  await choose('呛咳')
  type('事件描述（必填）', '吸痰时呛咳')
  type('患者ID', '9999')
  type('关联工单ID', '2')
  await press('提交')
  await see('患者ID不正确，或不属于本机构')
  type('患者ID', '7')
  await press('提交')
  await see('关联工单不是该患者的，请核对患者ID和关联工单ID')
  type('患者ID', '1')
  await press('提交')
  await see('工单 2')
  await see('患者ID 1')
  await see('待复盘')
  await press('复盘 / 整改')
  await seeField('复盘结论')
  type('复盘结论', '体位不当')
  await press('保存')
  await see('复盘结论：体位不当')
  await gone('待复盘')
})
