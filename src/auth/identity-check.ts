// The name and ID number that some console accounts give at each login, on a phone or a computer.

export const isIdCardNo = (text: string) => /^\d{17}[\dX]$/i.test(text.trim())

export const hasIdentity = ({ name, idCardNo }: { name: string; idCardNo: string }) =>
  name.trim() !== '' && isIdCardNo(idCardNo)

export const NAME_FIELD = { label: '姓名', placeholder: '姓名（与建档信息一致）' }

export const ID_CARD_FIELD = {
  label: '身份证号',
  placeholder: '身份证号（18位）',
  autoCapitalize: 'characters',
  maxLength: 18,
} as const
