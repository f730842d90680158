import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Sheet } from '@/core/ui/sheet'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { type OnUpload, PaperRow } from './qualification-parts'
import { checklistOf, ID_CARD_LABEL } from './qualification-rules'
import type { CertRule, QualificationItem } from './qualification-types'

type Props = {
  workerType: string
  rules: CertRule[]
  items: QualificationItem[]
  facePassed: boolean
  isSaved: boolean
  onClose: () => void
  onUpload: OnUpload
  onFace: () => void
  onSubmit: () => void
  /** The next step saves the profession first: who takes it from here means that. */
  onSave: () => void
  onCancelProfession: () => void
}

/** The checklist of one profession. It holds nothing and asks nobody: the page acts. */
export function CertWizardSheet({ workerType, rules, items, onUpload, ...props }: Props) {
  const { rows, doneIdCard, approved, required, requiredApproved, lacking } = checklistOf(
    rules,
    items,
  )
  const [next] = lacking
  const count = `${requiredApproved}/${required}`
  const progress = required && Math.round((requiredApproved / required) * 100)
  const goOn = (step: () => void) => () => {
    props.onSave()
    step()
  }
  const footer = (
    <>
      {props.facePassed && next ? (
        <>
          <Text className="text-center text-warning">
            还缺：{lacking.map(({ label }) => label).join('、')}
          </Text>
          <Button label={`下一步：上传${next.label}`} onPress={goOn(() => onUpload(next))} />
        </>
      ) : props.facePassed ? (
        <Button label="所有资质已备齐，去提交审核" onPress={goOn(props.onSubmit)} />
      ) : requiredApproved === required ? (
        <>
          <Button label="下一步：人脸活体核验" onPress={goOn(props.onFace)} />
          <Text className="text-center text-caption text-muted">
            为确保是您本人操作，请进行人脸识别
          </Text>
        </>
      ) : (
        <Button
          tight
          disabled
          label={`完成全部必传项后进入人脸核验（${count}）`}
          onPress={props.onFace}
        />
      )}
      {props.isSaved ? (
        <Button
          kind="danger"
          label={`取消「${workerType}」职业`}
          onPress={props.onCancelProfession}
        />
      ) : (
        <Text className="text-center text-caption text-muted">
          取消当前职业请点右上角关闭，尚未保存不会记录
        </Text>
      )}
    </>
  )

  return (
    <Sheet visible title={`${workerType}资质认证清单`} footer={footer} onClose={props.onClose}>
      <View className="gap-3 px-5">
        <Text className="text-muted">
          {`（${approved}/${rows.length}）${required > 0 ? `必传 ${count}` : ''}`}
        </Text>
        <View
          role="progressbar"
          aria-label="必传项进度"
          aria-valuenow={progress}
          className="h-2 overflow-hidden rounded-full bg-line"
        >
          <View className="h-2 bg-brand" style={{ width: `${progress}%` }} />
        </View>
        {doneIdCard ? (
          <View className="rounded-xl bg-page p-3">
            <PaperRow
              title={ID_CARD_LABEL}
              detail="已在基础身份完成，无需重复上传"
              status={doneIdCard.status}
            />
          </View>
        ) : null}
        {rows.map((item, at) => (
          <Row key={item.key} item={item} number={at + 1} onUpload={onUpload} />
        ))}
      </View>
    </Sheet>
  )
}

const BUTTONS: Record<string, string> = {
  approved: '已通过',
  rejected: '重新上传',
  pending: '重新上传',
}

function Row({
  item,
  number,
  onUpload,
}: {
  item: QualificationItem
  number: number
  onUpload: OnUpload
}) {
  const isRejected = item.status === 'rejected'
  const isApproved = item.status === 'approved'
  return (
    <View
      className={`flex-row items-center gap-2.5 rounded-xl p-3 ${isRejected ? 'bg-danger-soft' : 'bg-page'}`}
    >
      <Text className={`text-lead font-bold ${isRejected ? 'text-danger' : 'text-brand'}`}>
        {number}
      </Text>
      <View className="min-w-0 flex-1">
        <PaperRow
          title={item.label}
          tag={
            item.required ? (
              <Tag text="*必传" tone="danger" />
            ) : (
              <Tag text="选传(可跳过)" tone="neutral" />
            )
          }
          rejectReason={isRejected ? item.rejectReason : null}
          detail={isApproved ? undefined : item.hint}
          status={item.status}
          action={{
            label: BUTTONS[item.status] ?? '去上传',
            disabled: isApproved,
            onPress: () => onUpload(item),
          }}
        />
      </View>
    </View>
  )
}
