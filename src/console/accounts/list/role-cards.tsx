import { View } from 'react-native'
import { Inline, Line, Section } from '@/console/kit'
import { Tag } from '@/core/ui/status-pill'
import { ROLE_CARDS } from '../admin-account'

export function RoleCards() {
  return (
    <Section title="角色权限说明" beside={<Line quiet>功能权限按账号单独授予</Line>}>
      <View role="list" aria-label="角色权限说明" className="-m-1 flex-row flex-wrap">
        {ROLE_CARDS.map(({ role, label, tone, desc, scope }) => (
          <View key={role} role="listitem" className="w-full p-1 md:w-1/2 xl:w-1/3">
            <View className="grow gap-1 rounded-md border border-line px-3 py-2">
              <Inline apart>
                <Tag text={label} tone={tone} solid />
                <Line quiet>{`数据范围：${scope}`}</Line>
              </Inline>
              <Line quiet tone="ink">
                {desc}
              </Line>
            </View>
          </View>
        ))}
      </View>
    </Section>
  )
}
