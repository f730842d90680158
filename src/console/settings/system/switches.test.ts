import { caregiverIdsIn, filingToSave, switchesOf } from './switches'

test.each([
  [
    {},
    {
      showFiling: false,
      alipay: true,
      wechat: false,
      outbound: false,
      medical: true,
      whitelist: '',
    },
  ],
  [{ face_verify_trust_client: '1' }, { faceTrust: true }],
  [{ outbound_call: { enabled: 'true' } }, { outbound: false }],
  [
    { travel_fee_enabled: '0', medical_service_enabled: null },
    { travel: false, medical: true },
  ],
  [{ social_login: { alipay: 'false', qq: 'false' } }, { alipay: true, qq: true }],
])('%j shows %j', (configs, shown) => expect(switchesOf(configs)).toMatchObject(shown))

test.each([
  ['6, 7，8  9', [6, 7, 8, 9]],
  ['6、7；8', [6, 7, 8]],
  ['6,abc,-2,1.5,0,6', [6, 6]],
  ['07', [7]],
  ['', []],
])('the whitelist %p is %j', (typed, ids) => expect(caregiverIdsIn(typed)).toEqual(ids))

test.each([
  [true, '  ', { text: '开启展示时请填写备案号文字' }],
  [false, '备'.repeat(201), { text: '备案文字过长（不超过200字）' }],
  [false, ' 备1 ', { value: { show: false, text: '备1' } }],
])('filing %#', (show, typed, saving) => expect(filingToSave(show, typed)).toMatchObject(saving))
