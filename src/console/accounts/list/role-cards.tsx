import { View } from 'react-native'
import { Inline, Line, Section } from '@/console/kit'
import { Tag } from '@/core/ui/status-pill'
import { ROLE_CARDS } from '../admin-account'

export function RoleCards() {
  return (
    <Section title="角色权限说明" beside={<Line quiet>功能权限按账号单独授予</Line>}>
      <View role="list" aria-label="角色权限说明" className="-m-1 flex-row flex-wrap">
        {ROLE_CARDS.map(({ role, label, tone, desc, scope }) => (
          <View key={role} role="listitem" className="w-full p-1 md:w-1/3 xl:w-1/4">
            <View className="grow gap-1 rounded-md border border-line px-3 py-2 web:break-keep">
              <Inline>
                <Tag text={label} tone={tone} solid />
              </Inline>
              <Line>{desc}</Line>
              <Line quiet>{`数据范围：${scope}`}</Line>
            </View>
          </View>
        ))}
      </View>
    </Section>
  )
}
