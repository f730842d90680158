import { ApiError } from '@/core/api/api'
import { showActions } from '@/core/dialogs/dialog-bus'

/**
 * Says why an address was not saved. One whose text names another city or district than the chosen one
 * is asked about: the user corrects it, or saves it all the same.
 */
export function addressFailure(error: unknown, saveAnyway: () => void) {
  if (!(error instanceof ApiError) || error.data?.code !== 'REGION_DIFFERS') {
    return { title: '保存失败', otherwise: '请重试' }
  }
  showActions('请核对地址', `${error.message}。地区决定价格和上门的护理员，请确认是否一致`, [
    // Drawn as the lesser way: a wrong address is likelier than a wrong warning.
    { text: '仍然保存', style: 'cancel', onPress: saveAnyway },
    { text: '去修改' },
  ])
}
