import { EMPTY_REVIEW, platformStar, reviewBody, reviewErrors, tagsFor } from './review-rules'

const scored = (...[a = 0, b = 0, c = 0, d = 0]: number[]) => ({
  ...EMPTY_REVIEW,
  scores: { responseSpeed: a, serviceQuality: b, afterSale: c, priceTransparency: d },
})

test.each([
  [[4, 4, 5, 5], 5],
  [[3, 3, 3, 4], 3],
  [[1, 2, 2, 2], 2],
  [[1, 1, 1, 2], 1],
  [[5, 5, 5, 0], 2],
])('the platform gets the mean of %j, once that is whole: %d', (scores, star) => {
  expect(platformStar({ ...scored(...scores), ownPlatformStar: 2 })).toBe(star)
})

test('what is missing is named in turn', () => {
  const whole = { ...scored(5, 5, 5, 5), star: 5 }
  expect(
    [
      reviewErrors('mall', { ...EMPTY_REVIEW, productId: null }),
      reviewErrors('mall', EMPTY_REVIEW),
      reviewErrors('service', EMPTY_REVIEW),
      reviewErrors('service', { ...scored(5, 5, 5), star: 5 }),
      reviewErrors('service', { ...whole, content: '好'.repeat(501) }),
      reviewErrors('service', { ...whole, content: '好'.repeat(500) }),
      reviewErrors('mall', { ...EMPTY_REVIEW, star: 1 }),
    ].map((errors) => Object.values(errors).find(Boolean)),
  ).toEqual([
    '请选择要评价的商品',
    '请先选择星级评分',
    '请先对护工服务进行星级评分',
    '请完成平台服务的分项星级评分',
    '评价文字不能超过500字',
    undefined,
    undefined,
  ])
})

test('only the tags of the final stars are sent, and a mall review says nothing of care', () => {
  const form = { ...EMPTY_REVIEW, star: 5, tags: ['态度差', '准时上门', '包装好'] }
  expect(reviewBody('service', 7, form).tags).toEqual(['准时上门'])
  expect(reviewBody('mall', 7, { ...form, images: ['/a.jpg'] })).toEqual({
    reviewType: 'mall',
    orderId: 7,
    star: 5,
    tags: ['包装好'],
    content: '',
    images: ['/a.jpg'],
    isAnonymous: false,
  })
  expect(tagsFor('mall', 0)).toContain('质量差')
})
