import { useState } from 'react'
import { ScrollView } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asFlag, asNumber, asText } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { PageNote } from '@/core/ui/page-note'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { useServiceCity } from '@/device/city/service-city'
import type { ServiceAddress } from '@/domain/elders/service-address'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { AddressCard } from './address-card'
import { AddressEditor } from './address-editor'
import type { AddressPrefill } from './address-form'
import { deleteAddress, familyAddresses } from './address-requests'
import { VisitsLeftBehind } from './visits-left-behind'

/** The addresses at which the family wants to be served. */
export function FamilyAddressesScreen() {
  const { ready } = useRequireAuth('family')
  return <Screen>{ready ? <Addresses /> : null}</Screen>
}

type Opened = { address?: ServiceAddress; prefill?: AddressPrefill }

const PARAMS = { prefill: asFlag, lat: asNumber, lng: asNumber, detail: asText }

function Addresses() {
  const { prefill, ...found } = useSafeSearchParams(PARAMS)
  const query = useScreenQuery(familyAddresses)
  const { addressId, setSelectedAddress, refresh } = useServiceCity()
  const [opened, setOpened] = useState<Opened | null>(prefill ? { prefill: found } : null)
  const remove = useAction(deleteAddress, {
    confirm: ({ contact_name: name }) => ({
      title: '删除地址',
      text: `确定删除「${name ?? ''}」的服务地址吗？删除后不可恢复。`,
      yes: '删除',
      danger: true,
    }),
    failed: '删除失败',
    done: refresh,
  })

  return (
    <>
      <PageHeader title="服务地址" action={{ label: '+ 添加', onPress: () => setOpened({}) }} />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <VisitsLeftBehind />
        <PageNote>地址需绑定服务片区，用于匹配附近可上门的护理员</PageNote>
        <QueryView query={query} loading={<SkeletonCards count={2} />}>
          {(addresses) =>
            addresses.length === 0 ? (
              <EmptyView icon="location-dot" text="暂无地址，点击右上角添加" />
            ) : (
              addresses.map((address) => (
                <AddressCard
                  key={address.id}
                  address={address}
                  isChosen={address.id === addressId}
                  onChoose={() => setSelectedAddress(address.id)}
                  onEdit={() => setOpened({ address })}
                  onDelete={() => remove.run(address)}
                />
              ))
            )
          }
        </QueryView>
      </ScrollView>
      {opened ? (
        <AddressEditor
          key={opened.address?.id ?? 'new'}
          {...opened}
          onSaved={refresh}
          onClose={() => setOpened(null)}
        />
      ) : null}
    </>
  )
}
