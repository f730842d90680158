import { View } from 'react-native'
import { dotted, fmtDate } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Chevron } from '@/core/ui/row'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import type { BusinessType } from '@/domain/catalog/business-profile'
import { familyElders } from '../elders/elder-requests'
import { bizAddress, renderBizSummary } from './business-profile'
import { businessProfiles } from './profile-requests'

const sexOf = (gender?: string | null) =>
  gender === 'male' ? '男' : gender === 'female' ? '女' : gender

export function ElderProfiles() {
  const router = useSafeRouter()
  const open = () => router.push('/family/elders')
  const query = useScreenQuery(familyElders)
  return (
    <QueryView query={query}>
      {(elders) =>
        elders.length === 0 ? (
          <NotCreated
            icon="heart-pulse"
            title="老人照护档案"
            hint="未创建，下养老照护订单时自动创建"
            onCreate={open}
          />
        ) : (
          elders.map(({ id, name, age, gender, care_level, medical_history, ...elder }) => (
            <ProfileCard
              key={id}
              icon="user"
              title={name}
              meta={dotted(age && `${age} 岁`, sexOf(gender))}
              lines={[
                dotted(elder.height_weight, care_level && `护理 ${care_level}`, elder.mobility),
                medical_history ? `病史：${medical_history}` : '',
              ]}
              onPress={open}
            />
          ))
        )
      }
    </QueryView>
  )
}

type Kind = { icon: IconName; title: string }

export function BusinessProfiles({ type, ...kind }: Kind & { type: BusinessType }) {
  const router = useSafeRouter()
  const query = useScreenQuery(businessProfiles(type))
  return (
    <QueryView query={query}>
      {(profiles) =>
        profiles.length === 0 ? (
          <NotCreated
            {...kind}
            hint="下对应订单时自动创建，或立即补全"
            onCreate={() => router.push('/family/hk-profile', { type })}
          />
        ) : (
          profiles.map((profile) => (
            <ProfileCard
              key={profile.id}
              {...kind}
              meta={bizAddress(profile)}
              lines={[renderBizSummary(type, profile)]}
              footer={`创建于 ${fmtDate(profile.created_at)} · 点击编辑`}
              onPress={() => router.push('/family/hk-profile', { type, profileId: profile.id })}
            />
          ))
        )
      }
    </QueryView>
  )
}

function NotCreated({
  icon,
  title,
  hint,
  onCreate,
}: Kind & { hint: string; onCreate: () => void }) {
  return (
    <Card flush>
      <EmptyView icon={icon} text={`${title}未创建`} hint={hint}>
        <Button label="立即创建" onPress={onCreate} />
      </EmptyView>
    </Card>
  )
}

type CardProps = Kind & { meta: string; lines: string[]; footer?: string; onPress: () => void }

function ProfileCard({ icon, title, meta, lines, footer, onPress }: CardProps) {
  return (
    <Card label={`${title}，${meta}`} onPress={onPress} className="gap-2">
      <View className="flex-row items-center gap-3">
        <View className="size-11 items-center justify-center rounded-full bg-brand-soft">
          <Icon name={icon} tone="brand" size={18} />
        </View>
        <View className="min-w-0 flex-1">
          <Text className="text-lead font-bold">{title}</Text>
          <Text className="text-caption text-muted">{meta}</Text>
        </View>
        <Chevron />
      </View>
      {lines.filter(Boolean).map((line) => (
        <Text key={line}>{line}</Text>
      ))}
      {footer ? <Text className="text-caption text-muted">{footer}</Text> : null}
    </Card>
  )
}
