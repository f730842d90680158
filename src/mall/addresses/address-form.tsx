import { useState } from 'react'
import { View } from 'react-native'
import { inDialog, useForm } from '@/core/form/use-form'
import { dedupRegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import { useAction } from '@/core/query/use-action'
import { useFreshEntry } from '@/core/query/use-fresh-entry'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Field } from '@/core/ui/field'
import { FormPart, FormSheet } from '@/core/ui/form-sheet'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Switch } from '@/core/ui/switch'
import { Text } from '@/core/ui/text'
import { addressFailure } from '@/device/places/address-failure'
import { mallAddresses, regionTree, saveMallAddress } from './address-requests'
import { addressErrors, draftOf } from './address-rules'
import type { MallAddress } from './mall-address'
import { RegionSheet } from './region-sheet'

const TEXTS = {
  list: {
    title: '新增地址',
    name: '收货人姓名',
    phone: '11位手机号',
    region: '省 / 市 / 区',
    detail: '街道、楼栋、门牌号等',
    steps: ['选择省份', '选择城市', '选择区县'],
  },
  checkout: {
    title: '新增收货地址',
    name: '请输入收货人姓名',
    phone: '请输入收货人手机号',
    region: '请选择省/市/区',
    detail: '街道、门牌号等',
    steps: ['选择省', '选择市', '选择区'],
  },
}

type Props = {
  at: keyof typeof TEXTS
  /** The address to change; one without an id is new. */
  address: Partial<MallAddress>
  onSaved: (id: number | undefined) => void
  onClose: () => void
}

export function MallAddressForm({ at, address, onSaved, onClose }: Props) {
  const texts = TEXTS[at]
  const fresh = useFreshEntry(mallAddresses, address)
  const detail = stripAddressRegionPrefix(fresh.detail, fresh)
  const form = useForm(draftOf({ ...fresh, detail }), addressErrors)
  const regions = useScreenQuery(regionTree)
  const [isPicking, setPicking] = useState(false)
  type Saved = Parameters<typeof saveMallAddress>[0]
  const save = useAction((draft: Saved) => saveMallAddress(draft, address.id), {
    failed: (error, draft) =>
      addressFailure(error, () => void save.run({ ...draft, isRegionSure: true })),
    onDone({ id }) {
      onClose()
      onSaved(typeof id === 'number' ? id : undefined)
    },
  })
  const { province, city, district, isDefault } = form.values
  const region = dedupRegionParts(province, city, district).join(' ')

  return (
    <>
      <FormSheet
        title={address.id ? '编辑地址' : texts.title}
        hasWork={form.hasWork}
        newer={form}
        onClose={onClose}
        submit={{
          label: '保存',
          busyLabel: '保存中…',
          busy: save.isBusy,
          onPress: () => form.submit(save.run, inDialog),
        }}
      >
        <Field label="收货人" placeholder={texts.name} {...form.text('receiverName')} />
        <Field
          digits
          label="手机号"
          placeholder={texts.phone}
          inputMode="tel"
          maxLength={11}
          {...form.text('receiverPhone')}
        />
        <FormPart title="所在地区">
          <Press
            label={`所在地区：${region || texts.region}`}
            onPress={() => setPicking(true)}
            className="min-h-12 flex-row items-center gap-2 rounded-xl border border-edge px-3"
          >
            <Text className={`flex-1 ${region ? '' : 'text-muted'}`}>{region || texts.region}</Text>
            <Icon name="chevron-right" tone="muted" size={13} />
          </Press>
        </FormPart>
        <Field label="详细地址" placeholder={texts.detail} {...form.text('detail')} />
        <View className="flex-row items-center justify-between">
          <Text className="font-semibold">设为默认地址</Text>
          <Switch
            label="设为默认地址"
            value={isDefault}
            onChange={(isOn) => form.set({ isDefault: isOn })}
          />
        </View>
      </FormSheet>
      {isPicking && (
        <RegionSheet
          query={regions}
          titles={texts.steps}
          chosen={[province, city, district]}
          onChoose={([first = '', second = '', third = '']) =>
            form.set({ province: first, city: second, district: third })
          }
          onClose={() => setPicking(false)}
        />
      )}
    </>
  )
}
