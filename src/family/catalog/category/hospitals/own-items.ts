import { showAlert } from '@/core/dialogs/dialog-bus'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { ownerOf } from '../combination-rules'
import type { HospitalPicker } from './use-hospital-picker'

/**
 * Puts the hospital in place that keeps a ticked service for itself, whichever was chosen before.
 */
export function withOwner(picker: HospitalPicker, ticked: readonly CatalogItem[]): HospitalPicker {
  const own = ticked.find(ownerOf)
  if (!own) return picker
  const owner = picker.providers.find(({ orgId }) => Number(orgId) === ownerOf(own)) ?? null
  return {
    ...picker,
    chosen: owner,
    choose(provider) {
      if (provider === owner) return
      const hospital = owner?.name ?? '其他医院'
      void showAlert('暂不能更换医院', `「${own.name}」为${hospital}专属项目，请先取消选中该服务。`)
    },
  }
}
