import { answer, choose, press, see, textIn, told, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'

test('a certificate needs its photo, and a corrected one waits beside the approved one', async () => {
  const { levers } = await renderConsole('/hospital/certs', 'hq-hospital', {
    before({ levers }) {
      // The oldest record, which the list shows last, becomes an expired licence of departments.
      const certs = levers.records('institution_certs') as { id: number; orgId?: number }[]
      const { id } = certs.find(({ orgId }) => orgId === 6)!
      levers.changeRecord({
        name: 'institution_certs',
        id,
        changes: { certType: '诊疗科目许可证', validUntil: '2020-01-01' },
      })
    },
  })
  await see('缺失：医疗机构执业许可证')
  await see('已通过 · 已过期')
  await see('驳回原因：公章不清晰，请重新拍摄')
  await press('新增/更新资质')
  await told('需先上传执业许可证')
  await choose('医院等级证明')
  await press('提交')
  await told('请上传证件原图')
  await press('取消')
  await answer('放弃')

  await press('编辑')
  type('YYYY-MM-DD，留空=长期', '明年')
  type(/^覆盖诊疗科目/, '院后护理, 专科护理，医院陪诊')
  await press('提交')
  await told('提交失败')
  expect(textIn('YYYY-MM-DD，留空=长期')).toBe('明年')
  type('YYYY-MM-DD，留空=长期', '2026-01-20')
  await press('提交')
  await told('该资质已过期，请上传有效期内的证件')
  type('YYYY-MM-DD，留空=长期', '')
  await press('提交')
  await see('资质资料已提交，等待总部或城市质控审核。')
  await see('本机构资质（5）')
  expect(levers.records('institution_certs').at(-1)).toMatchObject({
    status: 'pending',
    coveredDepts: ['院后护理', '专科护理', '医院陪诊'],
  })
})
