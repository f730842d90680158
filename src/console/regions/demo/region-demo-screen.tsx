import { type ComponentProps, useState } from 'react'
import { View } from 'react-native'
import { ConsolePage, Inline, Lane, Lanes, Line, Notice, retryOf, Section } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Spinner } from '@/core/ui/spinner'
import { RegionCascader } from '../cascader/region-cascader'
import { type RegionCascaderValue, regionPathLabel, regionValue } from '../cascader/region-value'
import { topDivisions } from './demo-requests'

const UNDIVIDED = ['香港特别行政区', '澳门特别行政区', '台湾省']

/** The division picker at its three depths, with what it reports. Nothing here is saved. */
export function AdminRegionDemoScreen() {
  return (
    <ConsolePage
      title="全国行政区划级联选择器"
      subtitle="授权体系底座组件（第 1 段交付）：复用 GET /api/v1/regions 与 ?parent=<code> 惰性加载，无任何前端硬编码地区。"
    >
      <Section title="GET /api/v1/regions（真实数据源）">
        <SourceState />
      </Section>
      <Lanes>
        <Example
          heading="实例一 · 省 / 市 / 区县（maxLevel=3）"
          note="省 → 市 → 区/县 三级；直辖市「市辖区」层自动折叠合并显示"
          maxLevel={3}
          title="选择省 / 市 / 区县"
        />
        <Example
          heading="实例二 · 省 / 市（maxLevel=2）"
          note="点选到市级即提交；直辖市级即占位层（北京市 → 北京市）"
          maxLevel={2}
          placeholder="请选择省 / 市"
          title="选择省 / 市"
        />
        <Example
          heading="实例三 · 仅省（maxLevel=1）"
          note="点选省份即提交（港澳台为叶子节点同样直接提交）"
          maxLevel={1}
          placeholder="请选择省份"
          title="选择省份"
        />
      </Lanes>
    </ConsolePage>
  )
}

function SourceState() {
  const query = useScreenQuery(topDivisions)
  if (query.error) {
    return (
      <Notice tone="danger" action={retryOf(query)}>
        接口加载失败（级联选择器内亦有重试兜底）
      </Notice>
    )
  }
  if (!query.data) {
    return (
      <Inline>
        <Spinner size={14} />
        <Line tone="muted">加载中…</Line>
      </Inline>
    )
  }
  const names = query.data.map(({ name }) => name).filter((name) => UNDIVIDED.includes(name))
  return (
    <Line tone="success">
      {`省级节点 ${query.data.length} 项 · 港澳台 ${names.length} 项（${names.join('、')}）`}
    </Line>
  )
}

type ExampleProps = { heading: string; note: string } & Pick<
  ComponentProps<typeof RegionCascader>,
  'maxLevel' | 'placeholder' | 'title'
>

function Example({ heading, note, ...picker }: ExampleProps) {
  const [value, setValue] = useState(regionValue())
  return (
    <Lane width={320}>
      <Section title={heading}>
        <View className="min-h-10">
          <Line quiet>{note}</Line>
        </View>
        <RegionCascader {...picker} value={value} onChange={setValue} />
        <ValuePanel title={`maxLevel=${picker.maxLevel}`} value={value} />
      </Section>
    </Lane>
  )
}

function ValuePanel({ title, value }: { title: string; value: RegionCascaderValue }) {
  const rows = [
    ['省级', value.provinceName, value.provinceCode],
    ['市级', value.cityName, value.cityCode],
    ['区县', value.districtName, value.districtCode],
  ]
  return (
    <View className="gap-1.5 rounded-md bg-muted-soft p-3">
      <Line strong>{`${title} · 选中回填值`}</Line>
      {rows.map(([label, name, code]) => (
        <Inline key={label}>
          <Line tone="muted">{label}</Line>
          <Line>{`${name || '—'} (${code || '—'})`}</Line>
        </Inline>
      ))}
      <Line strong>{regionPathLabel(value) || '（未选择）'}</Line>
    </View>
  )
}
