import { Button, Inline, Line, Section } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { Tag } from '@/core/ui/status-pill'
import { resetTestData } from '../reset/reset-requests'

/** The short way to the reset: without the preview of "数据清理". */
export function TestDataCard({ onReset }: { onReset: () => void }) {
  const reset = useAction(() => resetTestData(), {
    confirm: {
      title: '重置测试数据',
      text: '将清空现有全部业务数据并重新灌入初始测试数据，订单、护理员、商城、告警等都会被覆盖，且不可恢复。确定要继续吗？',
      yes: '确认重置',
      danger: true,
    },
    done: { title: '重置完成', text: '测试数据已恢复为初始状态，请刷新各页面查看' },
    failed: { title: '重置失败', otherwise: '请稍后重试' },
    onDone: onReset,
  })
  return (
    <Section icon="flask" title="测试数据管理" beside={<Tag text="仅测试环境" tone="warning" />}>
      <Inline apart>
        <Line tone="muted">
          一键将数据库恢复为初始测试状态，用于反复回归测试。此入口仅在测试环境显示，切到生产环境后自动隐藏。
        </Line>
        <Button
          kind="destructive"
          label="重置测试数据"
          busyLabel="正在重置…"
          busy={reset.isBusy}
          onPress={reset.run}
        />
      </Inline>
    </Section>
  )
}
