import { play, type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/family/order-pay?id=6' },
  {
    path: '/family/pay-result?status=success&orderId=5&orderNo=P20260601&amount=168&method=wx',
    reads: false,
  },
  { path: '/family/pay-result?status=fail&orderId=6&amount=60&method=alipay', note: 'not paid' },
  { path: '/orders', empty: true },
  { path: '/orders', note: 'guest', as: null },
  { path: '/family/order-detail?id=6', note: 'to pay' },
  { path: '/family/order-detail?id=5', note: 'open' },
  { path: '/family/order-detail?id=5', note: 'cancelling', steps: tap('取消') },
  { path: '/family/order-detail?id=4', note: 'complaint', steps: tap('投诉', '继续') },
  { path: '/family/order-detail?id=4', note: 'rescheduling', steps: tap('改期') },
  { path: '/family/order-detail?id=4', note: 'accepted', readme: 'order' },
  { path: '/family/order-detail?id=4', note: 'in service', stage: play('arrive', 'start') },
  {
    path: '/family/order-detail?id=4',
    note: 'to sign',
    stage: play('arrive', 'start', 'end', 'complete'),
  },
  {
    path: '/orders',
    note: 'hospital',
    stage: (levers) => void levers.addMedicalOrder({ status: 'dispatched' }),
    steps: tap('吸痰护理'),
  },
  { path: '/family/order-detail?id=1', note: 'signed' },
  { path: '/family/order-detail?id=2', note: 'cancelled' },
  { path: '/review-edit?type=service&orderId=3&itemName=上门助浴', reads: false },
  { path: '/family/reviews', empty: true },
  { path: '/notifications', empty: true },
  { path: '/family/order-center', reads: false },
]
