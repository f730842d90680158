import { ApiError } from '@/core/api/api'
import {
  calcAgeFromBirthDate,
  describeOcrError,
  isRetryableOcrError,
  normalizeGender,
  parseOcrBack,
  parseOcrFront,
} from './id-card-ocr'

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2026, 5, 15) })
})
afterEach(() => {
  jest.useRealTimers()
})

test('only what was read of the portrait side is handed on', () => {
  expect(
    parseOcrFront({
      name: ' ',
      idNumber: '51019919880101302x',
      gender: ' Male ',
      birthDate: '1988/1/1',
      address: '',
    }),
  ).toEqual({ idNumber: '51019919880101302X', gender: '男', birthDate: '1988/1/1', age: 38 })
  expect(parseOcrFront({ birthDate: '1988年1月1日' })).toEqual({ birthDate: '1988年1月1日' })
  expect(parseOcrFront(null)).toEqual({})
  expect([1, 'F', '女性', 2, '未知', ''].map(normalizeGender)).toEqual([
    '男',
    '女',
    '女',
    '女',
    undefined,
    undefined,
  ])
})

test.each([
  ['1988-06-15', 38],
  ['1988-06-16', 37],
  ['2026-06-15', 0],
  ['2027-01-01', null],
  ['1899-12-31', null],
  ['2023-02-29', null],
  ['2023-13-01', null],
])('who was born on %s is %p', (date, age) => {
  expect(calcAgeFromBirthDate(date)).toBe(age)
})

test('the emblem side gives its period, or makes it from two days', () => {
  expect(parseOcrBack({ validFrom: '2015.01.01' }).validPeriod).toBe('2015.01.01~长期')
  expect(parseOcrBack({ validPeriod: '长期', validFrom: '2015.01.01' }).validPeriod).toBe('长期')
  expect(parseOcrBack({ authority: '成都市公安局' })).toEqual({ authority: '成都市公安局' })
})

test.each([
  [new Error('timeout'), '本次影像未能识别，请手动填写或重新拍摄'],
  [
    new ApiError(402, { code: 'OCR_QUOTA_EXCEEDED' }),
    '识别服务余额不足，请手动填写信息；充值后识别将自动恢复',
  ],
  [new ApiError(400, { code: 'OCR_QUOTA_EXCEEDED', error: '请联系客服' }), '请联系客服'],
  [new ApiError(502, null), '识别服务暂时不可用，请手动填写'],
])('%p is told as %p', (error, text) => {
  expect(describeOcrError(error)).toBe(text)
})

test('another attempt is offered where it can help', () => {
  const codes = [undefined, '', 'OCR_IMAGE_BLUR', 'OCR_NOT_CONFIGURED', 'OCR_QUOTA_EXCEEDED']
  expect(codes.map(isRetryableOcrError)).toEqual([true, true, true, false, false])
})
