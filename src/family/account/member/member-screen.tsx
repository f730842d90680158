import { ScrollView, View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { safeArray } from '@/core/format/safe'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { DetailCard } from '@/core/ui/detail-card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { SkeletonCards } from '@/core/ui/state-views'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { MembersOnly } from '@/session/account-menu'
import { PageHeader } from '@/session/page-header'
import { type MemberSummary, memberSummary } from './member-requests'
import { shareText } from './share-text'

const INVITATION =
  '我在用【晴禾乐居】为家里老人预约持证上门养老服务，全程录音留证、双保险护航、全国连锁。新用户注册即领30元服务券，快来体验吧！'

const GLYPHS = { normal: 'user', silver: 'medal', gold: 'crown' } as const

export function FamilyMemberScreen() {
  return (
    <MembersOnly
      title="会员中心"
      guest={{ icon: 'crown', title: '登录后查看会员', desc: '登录后查看会员等级、权益与专属优惠' }}
    >
      <Membership />
    </MembersOnly>
  )
}

function Membership() {
  const query = useScreenQuery(memberSummary)
  return (
    <Screen>
      <PageHeader title="会员中心" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <QueryView query={query} loading={<SkeletonCards />}>
          {(member) => (
            <>
              <LevelCard {...member} />
              <Benefits {...member} />
            </>
          )}
        </QueryView>
        <DetailCard title="积分规则">
          <Text>每完成一笔服务订单 +10 积分；完成服务后发表评价 +5 积分。</Text>
          <Text className="text-muted">
            积分可在下单结算时抵扣服务费用（抵扣功能即将上线，积分持续累计不清零）。
          </Text>
        </DetailCard>
        <Referral />
      </ScrollView>
    </Screen>
  )
}

function LevelCard({ level, doneOrders, points }: MemberSummary) {
  const key = level?.key === 'gold' || level?.key === 'silver' ? level.key : 'normal'
  const { ground, accent } = palette.member[key]
  return (
    <View className="gap-4 rounded-2xl p-5" style={{ backgroundColor: ground }}>
      <View className="flex-row items-center gap-2">
        <Icon name={GLYPHS[key]} color={accent} size={20} />
        <Text role="heading" className="flex-1 text-title font-bold text-white">
          {level?.name || '普通会员'}
        </Text>
        <Text className="text-caption" style={{ color: accent }}>
          晴禾乐居
        </Text>
      </View>
      <View className="flex-row">
        {[
          ['已完成服务', `${doneOrders ?? 0} 单`],
          ['累计积分', points ?? 0],
        ].map(([caption, value]) => (
          <View key={caption} className="flex-1">
            <Text className="text-caption text-white">{caption}</Text>
            <Text className="text-headline font-bold text-white">{value}</Text>
          </View>
        ))}
      </View>
      <Text className="text-caption text-white">完成3单升级银卡 ｜ 完成10单升级金卡</Text>
    </View>
  )
}

function Benefits({ benefits }: MemberSummary) {
  return (
    <DetailCard title="会员权益">
      {safeArray(benefits).map(({ text, unlocked }) => (
        <View key={text} className="flex-row items-center gap-2.5">
          <Icon name={unlocked ? 'circle-check' : 'lock'} tone={unlocked ? 'brand' : 'edge'} />
          <Text className={`flex-1 ${unlocked ? '' : 'text-muted'}`}>{text}</Text>
          {unlocked ? null : <Tag text="未解锁" tone="muted" />}
        </View>
      ))}
    </DetailCard>
  )
}

function Referral() {
  const gold = palette.member.gold.accent
  const handleInvite = () => shareText(INVITATION).catch(() => Alert.alert('提示', '分享已取消'))
  return (
    <View className="gap-3 rounded-2xl bg-brand p-4">
      <View className="flex-row items-center gap-2">
        <Icon name="gift" color={gold} size={18} />
        <Text role="heading" className="text-lead font-bold text-surface">
          推荐有礼
        </Text>
      </View>
      <Text className="text-surface">
        邀请亲友注册晴禾乐居，亲友完成首单后双方各得 20 元服务券，奖励自动发放至账户。
      </Text>
      <Press onPress={handleInvite}>
        <View className="h-12 justify-center rounded-full" style={{ backgroundColor: gold }}>
          <Text className="text-center text-lead font-semibold">生成邀请分享</Text>
        </View>
      </Press>
    </View>
  )
}
