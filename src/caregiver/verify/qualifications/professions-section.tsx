import { View } from 'react-native'
import { safeArray } from '@/core/format/safe'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { ToggleChips } from '@/core/ui/chips'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { Heading, type OnUpload, PaperRow, QualItemRow } from './qualification-parts'
import { certPlanOf, itemOfPlan } from './qualification-rules'
import type { CertPlanItem, QualificationSummary } from './qualification-types'
import type { Professions } from './use-professions'

type Props = {
  summary: QualificationSummary
  professions: Professions
  faceEntry: { enter: () => void; isBusy: boolean }
  onPick: (profession: string) => void
  onUpload: OnUpload
}

/** The professions, and the certificates that the saved ones ask for. */
export function ProfessionsSection({ summary, professions, faceEntry, onPick, onUpload }: Props) {
  const { chosen, isChanged } = professions
  const isFree = (name: string) => safeArray(summary.workerCertRules?.[name]).length === 0
  const free = chosen.filter(isFree)
  const plan = certPlanOf(summary)
  const count = `${plan.uploaded}/${plan.total}`

  return (
    <>
      <Heading title="职业认证" note="可添加多个职业，按职业要求证件" />
      <Card className="gap-2">
        <Text className="text-caption text-muted">
          选择您从事的职业，平台将按职业自动列出所需证件（如：月嫂需月嫂资格证+健康证，洗涤工/搬家师傅仅需无犯罪记录证明）
        </Text>
        <ToggleChips
          label="职业"
          choices={safeArray(summary.workerTypeOptions).map((key) => ({
            key,
            label: isFree(key) ? `${key} · 免证件` : key,
          }))}
          values={chosen}
          onToggle={onPick}
        />
        {isChanged ? (
          <Button label="保存并刷新证件清单" busy={professions.isBusy} onPress={professions.save} />
        ) : chosen.length === 0 ? (
          <Text className="text-warning">请选择职业以显示对应证件要求</Text>
        ) : null}
      </Card>

      {free.length > 0 ? (
        <Card className="gap-1">
          <Text className="font-semibold text-brand">{free.join('、')}：该职业无需额外证件</Text>
          <Text className="text-caption text-muted">完成基础身份即可承接相关服务</Text>
        </Card>
      ) : null}

      <Card className="gap-3">
        <View className="gap-1">
          <Heading title="必传证件清单">
            <Text className="font-semibold text-brand">{count} 已上传</Text>
          </Heading>
          <Text className="text-caption text-muted">
            同一证件被多个职业要求时只显示一次，任一所选职业要求即为必传
          </Text>
        </View>
        {plan.required.map((item) => (
          <PlanCertRow key={item.certType} item={item} onUpload={onUpload} />
        ))}
        {plan.required.length === 0 ? (
          <Text className="text-muted">请先选择职业以显示必传证件</Text>
        ) : null}
        {plan.lacking.length > 0 ? (
          <Text className="text-warning">还缺：{plan.lacking.join('、')}</Text>
        ) : null}
        <Button
          tight
          kind="soft"
          label={`完成全部必传项后进入人脸核验（${count}）`}
          disabled={!plan.isComplete}
          busy={faceEntry.isBusy}
          onPress={faceEntry.enter}
        />
      </Card>

      {plan.optional.length > 0 ? (
        <Card className="gap-3">
          <Heading title="选填证件" note="非必传，上传后可承接更多专业服务" />
          {plan.optional.map((item) => (
            <QualItemRow key={item.certType} item={itemOfPlan(item)} onUpload={onUpload} />
          ))}
        </Card>
      ) : null}
    </>
  )
}

const BUTTONS: Record<string, string> = { missing: '去上传', rejected: '重新上传' }

function PlanCertRow({ item, onUpload }: { item: CertPlanItem; onUpload: OnUpload }) {
  const label = BUTTONS[item.uploadStatus]
  return (
    <PaperRow
      title={item.certType}
      tag={<Tag text="必传" tone="danger" />}
      rejectReason={item.uploadStatus === 'rejected' ? item.rejectReason : null}
      detail={`要求职业：${safeArray(item.sharedBy).join('、') || '已选职业'}`}
      status={item.uploadStatus}
      action={label ? { label, onPress: () => onUpload(itemOfPlan(item)) } : undefined}
    />
  )
}
