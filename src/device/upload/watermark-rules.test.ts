import { base64ToBytes, bytesToBase64 } from './base64'
import {
  buildWatermarkText,
  pickFontSize,
  placeText,
  stampOf,
  type WatermarkMeta,
} from './watermark-rules'

const NOON = new Date('2026-01-05T01:07Z')

test.each<[WatermarkMeta, string, string]>([
  [
    { orderId: 12, caregiverName: ' 王芳 ' },
    '30.1,120.2',
    '地点 30.1,120.2 | 单号 12 | 护理员 王芳',
  ],
  [{ orderId: 0, caregiverName: ' ' }, '', '地点 — | 单号 0 | 护理员 —'],
  [{ orderId: '' }, '—', '地点 — | 单号 — | 护理员 —'],
])('the line of %j at "%s"', (meta, place, rest) => {
  expect(buildWatermarkText(meta, place, NOON)).toBe(`时间 2026-01-05 09:07 | ${rest}`)
})

test.each<[unknown, unknown, string]>([
  [30.25, 120.16789, '30.2500,120.1679'],
  [0, '120.5', '0.0000,120.5000'],
  [null, 120, '—'],
  ['', 120, '—'],
  [undefined, undefined, '—'],
])('the place of %p and %p', (latitude, longitude, text) => {
  expect(placeText(latitude, longitude)).toBe(text)
})

/** Measures a line of so many ems. */
const line = (ems: number) => (size: number) => ems * size

test.each<[string, (size: number) => number, number, number]>([
  ['fits at once', line(30), 1000, 30],
  ['fits after two steps', line(40), 1000, 23],
  ['ends at the smallest size', line(1000), 1000, 12],
  ['cannot be measured', () => Number.NaN, 100, 10],
  ['stands on a small photo', line(1), 100, 16],
])('the size of a line that %s', (_, measure, width, size) => {
  expect(pickFontSize(measure, width)).toBe(size)
})

test('the line is centred near the bottom; on a tiny photo it begins inside', () => {
  expect(stampOf('x', { width: 1000, height: 2000 }, line(20))).toEqual({
    text: 'x',
    size: 30,
    left: 200,
    baseline: 1940,
    stroke: 4.8,
  })
  expect(stampOf('x', { width: 20, height: 20 }, line(100))).toMatchObject({
    size: 10,
    left: 0,
    baseline: 12,
    stroke: 2,
  })
})

test('Base64 goes there and back; strange characters count as zeros', () => {
  const bytes = Uint8Array.from({ length: 70_000 }, (_, at) => at % 256)
  expect(base64ToBytes(bytesToBase64(bytes))).toEqual(bytes)
  expect([...base64ToBytes(' AQ\nID ')]).toEqual([1, 2, 3])
  expect([...base64ToBytes('AQ==')]).toEqual([1])
  expect([...base64ToBytes('-w==')]).toEqual([...base64ToBytes('Aw==')])
})
