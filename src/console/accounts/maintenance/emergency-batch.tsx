import { useState } from 'react'
import { Button, ChoiceField, Dialog, Line } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { safeToast } from '@/core/toast/toast'
import { setEmergency } from '../account-requests'
import { type AdminAccount, accountRoleLabel, isActive } from '../admin-account'

const EMERGENCY_BATCH_ROLES = ['hq_finance', 'hq_ops', 'hq_qc', 'hq_cs']

/** Allows the accounts one after the other; a refusal does not stop the rest. */
async function openAll(candidates: AdminAccount[]) {
  const failed: string[] = []
  for (const { id, username } of candidates)
    await setEmergency(id, true).catch(() => failed.push(username))
  const opened = candidates.length - failed.length
  if (failed.length === 0) safeToast('success', `已开启 ${opened} 个账号的密码登录`)
  else safeToast('error', `已开启 ${opened} 个，失败 ${failed.length} 个`, failed.join('、'))
}

/** Allows emergency logins in one go. The chosen role and a running batch outlast the dialog. */
export function EmergencyBatch({ accounts }: { accounts: AdminAccount[] }) {
  const [isOpen, setOpen] = useState(false)
  const [role, setRole] = useState('hq_finance')
  const close = () => setOpen(false)
  const batch = useAction(openAll, { onDone: close })
  const candidatesOf = (key: string) =>
    accounts.filter(
      (one) => one.role === key && one.allow_password_emergency !== true && isActive(one),
    )

  function batchOpenEmergency() {
    const candidates = candidatesOf(role)
    if (candidates.length > 0) void batch.run(candidates)
    else safeToast('info', '该岗位没有需要开启的账号')
  }

  return (
    <>
      <Button label="按岗位开启密码登录" onPress={() => setOpen(true)} />
      {isOpen ? (
        <Dialog
          title="按岗位批量开启密码登录"
          onClose={close}
          actions={[
            { label: '取消', onPress: close },
            { label: '批量开启', kind: 'primary', busy: batch.isBusy, onPress: batchOpenEmergency },
          ]}
        >
          <Line tone="muted">
            选择岗位后，将对该岗位下所有「未开启密码应急登录」且「未停用」的账号批量开启，开启后即可用账号
            + 密码登录后台。
          </Line>
          <ChoiceField
            label="岗位"
            value={role}
            onChange={setRole}
            choices={EMERGENCY_BATCH_ROLES.map((key) => ({
              key,
              label: accountRoleLabel(key),
              note: `待开启 ${candidatesOf(key).length} 个`,
            }))}
          />
        </Dialog>
      ) : null}
    </>
  )
}
