import { View } from 'react-native'
import { Button, Input, Line, Notice, SubmitContext } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { handles, isArchived, REOPEN } from './desk-rules'
import type { DeskTicket } from './desk-ticket'
import { useTicketDraft } from './ticket-drafts'
import type { DeskActions } from './use-desk-actions'

type Props = { ticket: DeskTicket; isHq: boolean; actions?: DeskActions }

export function ThreadFooter({ ticket, isHq, actions }: Props) {
  if (isArchived(ticket)) {
    const reopen = actions?.buttonFor({ id: ticket.id, step: 'reopen' })
    return (
      <Notice tone="muted" icon="box-archive" action={reopen && { label: REOPEN, ...reopen }}>
        {ticket.status === 'closed'
          ? '该工单已由总部裁定关闭，归档只读'
          : '该工单已归档，历史消息仅供查看'}
      </Notice>
    )
  }
  if (!handles(ticket, isHq)) {
    return <Notice tone="muted">该工单已升级总部质控处理，城市客服仅可查看配合核查</Notice>
  }
  if (!actions) return <Notice tone="muted">巡检模式为只读，仅可查看会话</Notice>
  return <Composer ticket={ticket} isHq={isHq} actions={actions} />
}

function Composer({ ticket, isHq, actions }: Required<Props>) {
  const { id, version } = ticket
  const reply = useTicketDraft(actions.draftOf(id, 'reply'))
  const ruling = useTicketDraft(actions.draftOf(id, 'ruling'), ticket.ruling ?? '')
  const content = reply.value.trim()
  const verdict = ruling.value.trim()
  const send = actions.buttonFor({ id, step: 'reply', body: { content } })
  const rule = actions.buttonFor({ id, step: 'ruling', body: { ruling: verdict }, version })
  const isProcessed = ticket.status === 'processed'
  const answer = () => content && send.onPress()

  return (
    <>
      <SubmitContext value={() => send.disabled || answer()}>
        <Input
          {...reply}
          label="回复内容"
          multiline
          placeholder={isHq ? '以总部质控身份回复用户…' : '以城市客服身份回复用户…'}
        />
      </SubmitContext>
      <View className="flex-row flex-wrap gap-2">
        <Button label="归档此会话" {...actions.buttonFor({ id, step: 'resolve', version })} />
        <Button
          label={isProcessed ? '已处理' : '标记为已处理'}
          {...actions.buttonFor({ id, step: 'process', version })}
          disabled={isProcessed || actions.isBusy}
        />
        {isHq || isProcessed ? null : (
          <Button label="一键升级总部" {...actions.buttonFor({ id, step: 'escalate' })} />
        )}
        <View className="ml-auto flex-row items-center gap-2">
          <Line quiet>Ctrl+Enter 发送</Line>
          <Button kind="primary" label="回复" {...send} onPress={answer} />
        </View>
      </View>
      {isHq ? (
        <View className="flex-row gap-2 border-t border-line pt-2">
          <View className="flex-1">
            <Input
              {...ruling}
              label="裁定结论"
              placeholder="填写最终裁定结论（投诉归口总部闭环）"
            />
          </View>
          <Button
            label="总部裁定并关闭"
            icon="gavel"
            {...rule}
            onPress={() => (verdict ? rule.onPress() : showAlert('提示', '请填写裁定结论'))}
          />
        </View>
      ) : null}
    </>
  )
}
