import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { CheckField, Labelled, Line, QuickSearch } from '@/console/kit'
import type { ItemRow } from '../catalog-types'

const LABEL = '包含服务（可多选，自动汇总时长与资质）'

type Props = { items: ItemRow[]; value: number[]; onChange: (itemIds: number[]) => void }

/** Any of the whole catalogue. What is ticked is named below, for it may have scrolled away. */
export function ItemChoice({ items, value, onChange }: Props) {
  const [search, setSearch] = useState('')
  const found = items.filter(({ name }) => name.includes(search.trim()))
  const chosen = value.flatMap((id) => items.find((item) => item.id === id)?.name ?? [])
  return (
    <Labelled label={LABEL} hint={chosen.length > 0 ? `已选：${chosen.join('、')}` : undefined}>
      <QuickSearch placeholder="按服务名称筛选" value={search} onChange={setSearch} />
      <ScrollView nestedScrollEnabled className="h-48 grow-0 rounded-md border border-line">
        <View role="group" aria-label={LABEL} className="flex-row flex-wrap px-3 py-1.5">
          {found.length === 0 && <Line tone="muted">暂无可选项</Line>}
          {found.map(({ id, name, price }) => (
            <View key={id} className="w-1/2">
              <CheckField
                label={`${name} ¥${price}`}
                value={value.includes(id)}
                onChange={(isOn) =>
                  onChange(isOn ? [...value, id] : value.filter((one) => one !== id))
                }
              />
            </View>
          ))}
        </View>
      </ScrollView>
    </Labelled>
  )
}
