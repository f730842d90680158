import { Alert } from '@/core/dialogs/dialog-bus'
import { joinAddress } from '@/core/format/address'
import { safeToast } from '@/core/toast/toast'
import { copyToClipboard } from '@/device/clipboard'
import { navigateToTencentMap } from '@/device/map/navigate'
import type { CaregiverOrder } from '../caregiver-order'
import { placeOf } from '../order-facts'

/** The way to the elder; an address without coordinates is looked up by its text. */
export function openNavigation(order: CaregiverOrder) {
  const name = joinAddress(order.address_snapshot)
  void navigateToTencentMap({
    name,
    ...placeOf(order),
    role: 'caregiver',
    allowTextSearch: true,
    confirmText: `即将打开腾讯地图网页版，导航至服务地址：\n${name}`,
    onFail: () =>
      Alert.alert('未能打开地图', '未能打开地图应用，可复制服务地址后到其它地图查询', [
        { text: '取消', style: 'cancel' },
        { text: '复制地址', onPress: () => void copy(name) },
      ]),
  })
}

async function copy(address: string) {
  if (await copyToClipboard(address)) safeToast('success', '服务地址已复制')
}
