import { useState } from 'react'
import { View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { type Form, type FormErrors, inDialog, useForm } from '@/core/form/use-form'
import { dedupRegionParts } from '@/core/format/address'
import { useAction } from '@/core/query/use-action'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import {
  getCurrentPositionEx,
  type ReverseGeocodeAnswer,
  reverseGeocodeDetail,
} from '@/device/location/location-api'
import { AddressPickerSheet, type PickedPlace } from '@/device/places/address-picker-sheet'
import type { FieldSource } from '@/identity/id-card/id-card-ocr'
import { FieldLabel } from './elder-fields'

type Props = {
  address: string
  source?: FieldSource
  onChange: (address: string, source?: FieldSource) => void
}

/** Where the elder lives: found by the phone, picked nearby or typed in parts. */
export function ResidenceAddress({ address, source, onChange }: Props) {
  const [isTyping, setTyping] = useState(false)
  const [isPicking, setPicking] = useState(false)
  const parts = useForm(NO_PARTS, partErrors)
  const gps = useGpsAddress()
  /** What stands there again when all that was typed is deleted. */
  const [before, setBefore] = useState(address)
  const toggleTyping = () => {
    setBefore(address)
    setTyping(!isTyping)
  }

  return (
    <View className="gap-2">
      <FieldLabel text="居住地址" hint="可定位或手动填写" source={source} />
      <Press
        label={address ? `居住地址，${address}` : '点击选择居住地'}
        aria-expanded={isTyping}
        onPress={toggleTyping}
        className="min-h-12 flex-row items-center gap-2 rounded-xl border border-edge px-3 py-2.5"
      >
        <Text numberOfLines={2} className={`flex-1 ${address ? 'text-ink' : 'text-muted'}`}>
          {address || '点击选择居住地'}
        </Text>
        <Icon name={isTyping ? 'chevron-up' : 'chevron-down'} tone="muted" size={12} />
      </Press>
      <View className="flex-row gap-2">
        <Button
          small
          kind="soft"
          label={gps.isLocating ? '定位中…' : '定位'}
          disabled={gps.isLocating}
          onPress={() => gps.locate()}
        />
        <Button small kind="soft" label="手动填写" onPress={toggleTyping} />
        <Button small kind="soft" label="周边选点" onPress={() => setPicking(true)} />
      </View>

      {gps.found ? (
        <GpsCard
          found={gps.found}
          onCancel={gps.forget}
          onConfirm={(full) => {
            gps.forget()
            if (full.trim()) onChange(full, 'gps')
            else tellFailure()
          }}
        />
      ) : null}
      {isTyping ? (
        <TypedAddress
          parts={parts}
          onTyped={(text) => onChange(text || before)}
          onSave={() => setTyping(false)}
        />
      ) : null}
      <AddressPickerSheet
        visible={isPicking}
        title="周边选点"
        onSelect={(place) => {
          const picked = placeText(place)
          if (picked) onChange(picked, 'poi')
          setPicking(false)
        }}
        onClose={() => setPicking(false)}
      />
    </View>
  )
}

function placeText({ name, address }: PickedPlace) {
  const title = name.trim()
  const street = address.trim()
  return street.includes(title) ? street : `${title} ${street}`.trim()
}

type GpsAddress = {
  regionText: string
  street: string
  detail: string
  accuracy?: number | null
  /** The text that becomes the address. */
  full: string
}

const tellFailure = () => void showAlert('定位失败', '定位失败，请手动填写')

function useGpsAddress() {
  const [found, setFound] = useState<GpsAddress | null>(null)
  // A failure is an outcome too: it concerns nobody who has closed the form.
  const { run, isBusy } = useAction(() => findAddress().catch(() => null), {
    reload: false,
    onDone: (place) => (place ? setFound(place) : tellFailure()),
  })
  return { isLocating: isBusy, found, locate: run, forget: () => setFound(null) }
}

/** A place with how well it is known, which not every answer tells. */
type Place = ReverseGeocodeAnswer & { accuracy?: number | null }
type AddressParts = NonNullable<ReverseGeocodeAnswer['addressComponent']> & {
  street?: string
  formattedAddress?: string
}

async function findAddress(): Promise<GpsAddress | null> {
  const { coords } = await getCurrentPositionEx({ timeoutMs: 12_000 })
  if (!coords) return null
  const { latitude, longitude, accuracy } = coords
  const place: Place | null = await reverseGeocodeDetail(latitude, longitude, {
    accuracy,
    source: 'gps',
  })
  if (!place) return null
  const parts: AddressParts = place.addressComponent ?? {}
  const { province, city, district, township, street = '' } = parts
  const regionText = [...dedupRegionParts(province, city, district), township]
    .filter(Boolean)
    .join(' ')
  const detail = place.formattedAddress || parts.formattedAddress || ''
  const full = detail.trim() || `${regionText} ${street}`.trim()
  return { regionText, street, detail, accuracy: place.accuracy ?? accuracy, full }
}

type GpsCardProps = {
  found: GpsAddress
  onCancel: () => void
  onConfirm: (full: string) => void
}

function GpsCard({ found, onCancel, onConfirm }: GpsCardProps) {
  const accuracy = Number.isFinite(found.accuracy) ? `${Math.round(found.accuracy!)} 米` : ''
  return (
    <View className="gap-1 rounded-xl bg-brand-soft p-3">
      <Text className="font-semibold">定位结果确认</Text>
      <Text>省市区：{found.regionText || '未知'}</Text>
      <Text>街道：{found.street || '未知'}</Text>
      <Text>详细地址：{found.detail || '未知'}</Text>
      <Text>精度：{accuracy || '未知'}</Text>
      <View className="mt-1 flex-row justify-end gap-2">
        <Button small kind="soft" label="取消" onPress={onCancel} />
        <Button small label="确认使用" onPress={() => onConfirm(found.full)} />
      </View>
    </View>
  )
}

const NO_PARTS = { estate: '', building: '', door: '', note: '' }

type Parts = typeof NO_PARTS

const joined = ({ estate, building, door, note }: Parts) =>
  [estate, building, door, note]
    .map((part) => part.trim())
    .filter(Boolean)
    .join(' ')

const partErrors = (parts: Parts): FormErrors<Parts> => ({
  estate: joined(parts) ? undefined : '请至少填写小区名称',
})

type TypedAddressProps = {
  parts: Form<Parts>
  /** Called with each letter: who saves the record has saved the address, too. */
  onTyped: (address: string) => void
  onSave: () => void
}

function TypedAddress({ parts, onTyped, onSave }: TypedAddressProps) {
  const field = (name: keyof Parts) => ({
    ...parts.text(name),
    onChangeText(text: string) {
      parts.set({ [name]: text })
      onTyped(joined(parts.latest()))
    },
  })
  return (
    <View className="gap-3 rounded-xl bg-page p-3">
      <Text className="font-semibold">手动填写居住地（可只填小区）</Text>
      <Field label="小区名称" {...field('estate')} />
      <Field label="幢楼/单元（选填）" {...field('building')} />
      <Field label="具体门牌号（选填）" {...field('door')} />
      <Field label="备注（选填）" {...field('note')} />
      <Button
        small
        kind="soft"
        label="保存到居住地址"
        onPress={() => parts.submit(onSave, inDialog)}
      />
    </View>
  )
}
