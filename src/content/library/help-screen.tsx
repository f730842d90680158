import { useState } from 'react'
import { ScrollView } from 'react-native'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'

const HELP_QUESTIONS = [
  [
    '如何为老人预约上门服务？',
    '在「首页」→ 服务分类中选好服务，填写老人、地址和上门时间，确认订单后完成支付即可。',
  ],
  [
    '在哪里查看订单和服务进度？',
    '进入「我的」→「进行中订单」，点开订单即可看到派单、接单、上门服务到完成的每一步。',
  ],
  [
    '护理员上门前需要准备什么？',
    '请在「我的」→「家庭档案」→「老人健康档案」中核对老人的信息，尤其是既往病史、过敏史和照护禁忌。',
  ],
  [
    '如何评价护理员？',
    '服务完成后，在「订单」→「订单详情」中打分、填写评语并选择标签。您的评价会计入护理员的评分。',
  ],
  [
    '如何取消订单和退款？',
    '在「订单」→「订单详情」中申请取消。已支付且尚未开始服务的订单，将按平台规则退款。',
  ],
  [
    '如何添加或修改老人健康档案？',
    '进入「我的」→「家庭档案」→「老人健康档案」，即可新增档案，或点开已有档案修改。',
  ],
  [
    '如何联系人工客服？',
    '进入「我的」→「设置」→「联系客服」，在对话中输入「转人工」，工作时间内即可接入人工客服。',
  ],
] as const

/** The questions that families ask most. One answer is open at a time. */
export function FamilyHelpScreen() {
  const [open, setOpen] = useState<number | null>(0)
  return (
    <Screen>
      <PageHeader title="帮助中心" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        {HELP_QUESTIONS.map(([question, answer], at) => (
          <Card key={question} flush>
            <Press
              label={question}
              aria-expanded={at === open}
              onPress={() => setOpen(at === open ? null : at)}
              className="flex-row items-center gap-3 p-4"
            >
              <Text className="flex-1 text-lead font-semibold">{question}</Text>
              <Icon name={at === open ? 'chevron-up' : 'chevron-down'} tone="muted" size={14} />
            </Press>
            {at === open ? <Text className="px-4 pb-4 text-muted">{answer}</Text> : null}
          </Card>
        ))}
      </ScrollView>
    </Screen>
  )
}
