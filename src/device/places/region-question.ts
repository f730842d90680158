import { ApiError } from '@/core/api/api'
import { showActions } from '@/core/dialogs/dialog-bus'

/**
 * Deals with the refusal of an address whose text names another city or district than the chosen one:
 * the user corrects it, or saves it all the same. False for any other failure.
 */
export function askAboutRegion(error: unknown, saveAnyway: () => void): boolean {
  if (!(error instanceof ApiError) || error.data?.code !== 'REGION_DIFFERS') return false
  showActions('请核对地址', `${error.message}。地区决定价格和上门的护理员，请确认是否一致`, [
    // Drawn as the lesser way: a wrong address is likelier than a wrong warning.
    { text: '仍然保存', style: 'cancel', onPress: saveAnyway },
    { text: '去修改' },
  ])
  return true
}
