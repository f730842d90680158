import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Alert, showAlert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { useNewest } from '@/core/use-newest'
import { useCurrentCity } from '@/device/city/current-city'
import { getCurrentPositionEx } from '@/device/location/location-api'
import { getLocationQualityConfig } from '@/device/location/location-quality'
import type { DivisionNode } from '@/device/places/region-requests'
import type { ServiceAddress } from '@/domain/elders/service-address'
import { useFieldCalls } from '../called-field'
import {
  type AddressErrors,
  type AddressForm,
  type AddressPrefill,
  addressFormErrors,
  formOfAddress,
  isElsewhere,
  newAddressForm,
  numberOf,
  withPickedRegion,
  withPosition,
} from './address-form'
import { fetchDefaultRegion, resolveLocation } from './address-requests'

type Draft = {
  form: AddressForm
  errors: AddressErrors
  /** The service area that the phone is in. */
  area: { id: number; name: string | null } | null
  /** The division is the record's or the user's: no position changes it. */
  isRegionFixed: boolean
}

const TYPED_KEYS = ['contactName', 'contactPhone', 'detail'] as const

/** A position may have filled what was missing. */
function errorsLeft({ form, errors }: Draft): AddressErrors {
  const missing = addressFormErrors(form)
  return Object.fromEntries(Object.entries(errors).filter(([key]) => key in missing))
}

/** The form of one address, from its opening to its closing. A new one looks around by itself. */
export function useAddressForm(address: ServiceAddress | undefined, prefill: AddressPrefill = {}) {
  const [draft, setDraft] = useState<Draft>(() => ({
    form: address ? formOfAddress(address) : newAddressForm(prefill),
    errors: {},
    area: null,
    isRegionFixed: address !== undefined,
  }))
  const [opened] = useState(draft)
  const [isLocating, setLocating] = useState(false)
  // The state is too late for a lookup that has waited for the city.
  const isRunning = useRef(false)
  const { ensure } = useCurrentCity()
  const router = useSafeRouter()
  const { watch } = useNewest()
  const fieldCalls = useFieldCalls<keyof AddressErrors>()

  const change = (values: Partial<AddressForm>) =>
    setDraft((old) => ({
      ...old,
      form: { ...old.form, ...values },
      errors: { ...old.errors, ...Object.fromEntries(Object.keys(values).map((key) => [key])) },
    }))

  const byHand = { text: '手动选择位置', onPress: () => router.push('/family/map') }
  const tellFailure = (text: string) =>
    Alert.alert('定位失败', text, [byHand, { text: '取消', style: 'cancel' }])

  const locate = async () => {
    if (isRunning.current) return
    const isOpen = watch()
    isRunning.current = true
    setLocating(true)
    try {
      const { maxAcceptableAccuracyM } = await getLocationQualityConfig()
      const fix = await getCurrentPositionEx({ maxAcceptableAccuracy: maxAcceptableAccuracyM })
      if (!isOpen()) return
      if (fix.status !== 'ok') {
        return tellFailure('未获取到定位，请在系统设置中开启定位权限后重试')
      }
      const { latitude, longitude } = fix.coords
      const place = (await resolveLocation(latitude, longitude)) ?? {}
      if (!isOpen()) return
      setDraft((old) => ({
        ...old,
        form: withPosition(old.form, fix.coords, place, old.isRegionFixed),
      }))
      // Judged by the form as it was when the user asked: a lookup of its own says nothing.
      if (isElsewhere(draft.form, place, draft.isRegionFixed)) {
        void showAlert('提示', '当前定位不在所选区县内，请手动填写详细地址')
      } else if (fix.lowAccuracy && fix.bestAccuracy !== null) {
        const metres = Math.round(fix.bestAccuracy)
        const text = `当前定位精度约 ${metres} 米，地址可能偏差，请核对或改为手动选择`
        Alert.alert('定位精度较低', text, [{ text: '核对地址', style: 'cancel' }, byHand])
      }
    } catch {
      if (isOpen()) tellFailure('定位服务暂不可用，请手动填写详细地址')
    } finally {
      isRunning.current = false
      setLocating(false)
    }
  }

  const lookAround = useEffectEvent(async () => {
    const isOpen = watch()
    const city = await ensure()
    if (!isOpen() || !city?.city_id) return
    const { area_id: id, area_name: name } = city
    if (id) setDraft((old) => (old.isRegionFixed ? old : { ...old, area: { id, name } }))

    const [lat, lng] = [numberOf(prefill.lat), numberOf(prefill.lng)]
    const point = lat !== undefined && lng !== undefined ? { lat, lng } : undefined
    const region = await fetchDefaultRegion(city.city_id, point).catch(() => null)
    if (!isOpen()) return
    if (region?.ok && region.regionCode) {
      const { regionCode, regionLabel = '' } = region
      setDraft((old) =>
        old.form.regionCode ? old : { ...old, form: { ...old.form, regionCode, regionLabel } },
      )
    }
    if (!prefill.detail && lat === undefined) await locate()
  })
  const isNew = address === undefined
  useEffect(() => {
    if (isNew) void lookAround()
  }, [isNew])

  return {
    ...draft,
    errors: errorsLeft(draft),
    isChanged: draft.form !== opened.form,
    isLocating,
    change,
    locate,
    pickRegion: (code: string, path: DivisionNode[]) =>
      setDraft((old) => ({
        form: withPickedRegion(old.form, code, path),
        errors: { ...old.errors, regionCode: undefined },
        area: null,
        isRegionFixed: true,
      })),
    callsOf: fieldCalls.callsOf,
    /** Shows what is missing; true when nothing is. */
    validate: () => {
      const errors = addressFormErrors(draft.form)
      setDraft((old) => ({ ...old, errors }))
      const first = TYPED_KEYS.find((key) => errors[key])
      if (first) fieldCalls.call(first)
      return Object.keys(errors).length === 0
    },
  }
}
