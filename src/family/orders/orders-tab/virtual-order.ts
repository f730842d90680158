import { ApiError } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { queryClient } from '@/core/query/query-client'
import type { SafeRouter } from '@/core/router/safe-router'
import { isBought, isCalledOff } from '@/core/status/order-status'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { supportPhones } from '@/support/support-phones'
import { readCourse } from './order-requests'

/** Leads to what can be watched, or to its payment. */
export async function openVirtualOrder(
  order: ServiceOrder,
  router: Pick<SafeRouter, 'push'>,
  isStillHere: () => boolean,
  askForRefund: (orderId: number) => void,
) {
  const { id, order_type, items_snapshot: items } = order
  if (isCalledOff(order)) {
    return Alert.alert('订单已结束', '该订单已取消或退款，无法继续观看')
  }
  const courseId = Array.isArray(items) ? items[0]?.id : undefined
  if (order_type === 'video' && !courseId) {
    return Alert.alert('课程信息缺失', '未能获取课程标识，请联系客服处理')
  }
  if (!isBought(order)) return router.push('/family/order-pay', { id })
  if (order_type !== 'video' || !courseId) return router.push('/family/subscription')
  const failure = await readCourse(courseId).then(
    () => null,
    (error: unknown) => error,
  )
  // The family is not pulled away from where it has gone meanwhile.
  if (!isStillHere()) return
  if (!failure) return router.push('/family/video-content', { id: courseId })
  if (!(failure instanceof ApiError && failure.status === 404)) {
    return Alert.alert('暂时无法打开', '网络异常，请稍后重试')
  }
  const phones = await queryClient.fetchQuery(supportPhones()).catch(() => undefined)
  const phone = phones?.hq[0]?.phone
  const text = '该课程已下架，无法观看，如已付款请联系客服'
  Alert.alert('该课程已下架', phone ? `${text} ${phone}` : text, [
    { text: '申请退款', onPress: () => askForRefund(id) },
    { text: 'OK', style: 'cancel' },
  ])
}
