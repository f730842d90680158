import { ScrollView, View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'

const INSURANCE_COVERS = [
  {
    icon: 'shield',
    name: '服务意外险',
    description: '平台为每笔服务订单自动投保，覆盖护理员在上门服务过程中发生的意外伤害。',
    covered: ['意外身故/伤残保障', '意外医疗费用报销', '住院津贴'],
  },
  {
    icon: 'umbrella',
    name: '服务责任险',
    description: '因服务过程中疏忽导致老人人身或财产受损时，由保险承担赔偿责任。',
    covered: ['第三者人身伤害赔偿', '第三者财产损失赔偿', '法律诉讼费用'],
  },
] as const

const CLAIM_STEPS = [
  {
    title: '出险报案',
    text: '服务中发生意外，第一时间联系平台客服，说明情况；重大事故请同时拨打 120/110。',
  },
  { title: '保留证据', text: '保留现场照片、医疗票据、诊断证明、订单信息等理赔材料。' },
  { title: '提交理赔', text: '由平台协助向保险公司提交理赔申请与材料。' },
  { title: '赔付到账', text: '保险公司审核通过后，赔付款项直接打入您的账户。' },
]

/**
 * What every service is insured for. It is the same for everybody: the page needs neither a login
 * nor a network.
 */
export function CgInsuranceScreen() {
  return (
    <Screen>
      <PageHeader title="保险信息" />
      {/* Nothing in it can be pressed: the keyboard needs the page itself to scroll it. */}
      <ScrollView tabIndex={0} contentContainerClassName="gap-3 px-4 pt-1 pb-8">
        <View className="gap-2 rounded-2xl bg-brand p-4">
          <View className="flex-row items-center justify-between">
            <Text className="text-title font-bold text-surface">保障生效中</Text>
            <View className="flex-row items-center gap-1.5 rounded-full bg-ink/30 px-3 py-1">
              <View className="h-2 w-2 rounded-full bg-surface" />
              <Text className="text-caption font-semibold text-surface">已开启</Text>
            </View>
          </View>
          <Text className="text-surface">
            平台为每笔上门服务订单自动投保，服务期间全程保障，无需护理员额外操作或付费。
          </Text>
        </View>
        {INSURANCE_COVERS.map((cover) => (
          <CoverCard key={cover.name} {...cover} />
        ))}
        <ClaimCard />
        <Text className="px-4 pt-1 text-center text-caption text-muted">
          理赔咨询与协助请通过「联系客服」发起，平台将全程协助处理。
        </Text>
      </ScrollView>
    </Screen>
  )
}

function CoverCard({ icon, name, description, covered }: (typeof INSURANCE_COVERS)[number]) {
  return (
    <Card className="gap-3">
      <View className="flex-row gap-3">
        <View className="h-12 w-12 items-center justify-center rounded-xl bg-brand-soft">
          <Icon name={icon} tone="brand" size={24} />
          {icon === 'shield' ? (
            <View className="absolute">
              <Icon name="check" tone="surface" size={11} />
            </View>
          ) : null}
        </View>
        <View className="flex-1 gap-0.5">
          <Text role="heading" className="text-lead font-bold">
            {name}
          </Text>
          <Text className="text-muted">{description}</Text>
        </View>
      </View>
      <View className="gap-1.5 border-line border-t pt-3">
        {covered.map((item) => (
          <View key={item} className="flex-row items-center gap-2.5">
            <View className="h-1.5 w-1.5 rounded-full bg-brand" />
            <Text>{item}</Text>
          </View>
        ))}
      </View>
    </Card>
  )
}

function ClaimCard() {
  return (
    <Card>
      <Text role="heading" className="mb-3 text-lead font-bold">
        理赔流程
      </Text>
      {CLAIM_STEPS.map(({ title, text }, at) => {
        const isLast = at === CLAIM_STEPS.length - 1
        return (
          <View key={title} className="flex-row gap-3">
            <View className="items-center">
              <View className="h-6 w-6 items-center justify-center rounded-full bg-brand">
                <Text className="text-caption font-bold text-surface">{at + 1}</Text>
              </View>
              {isLast ? null : <View className="my-1 w-0.5 flex-1 bg-line" />}
            </View>
            <View className={`flex-1 gap-0.5 ${isLast ? '' : 'pb-4'}`}>
              <Text className="font-semibold">{title}</Text>
              <Text className="text-muted">{text}</Text>
            </View>
          </View>
        )
      })}
    </Card>
  )
}
