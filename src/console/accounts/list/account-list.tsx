import { useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  Chips,
  type Column,
  EmptyState,
  Inline,
  Line,
  PlainTable,
  Section,
  Toggle,
  useOpened,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { Tag } from '@/core/ui/status-pill'
import { useAuth } from '@/session/auth-context'
import { type AdminAccount, isActive } from '../admin-account'
import { EditAccountDialog, NewAccountDialog, PasswordDialog } from '../maintenance/account-dialogs'
import { EmergencyBatch } from '../maintenance/emergency-batch'
import { useRowActions } from '../maintenance/use-row-actions'
import { type Binding, WechatDialog } from '../maintenance/wechat-dialog'
import { SubBackendDialog } from '../sub-backends/sub-backend-dialog'
import { badgesOf, isListed, placeLine, STATUS_FILTERS, type StatusFilter } from './account-row'

export function AccountList({ accounts }: { accounts: AdminAccount[] }) {
  const { profile } = useAuth()
  const { isReadonly } = useInspect()
  const [filter, setFilter] = useState<StatusFilter>('')
  const [isAdding, setAdding] = useState(false)
  const edited = useOpened<AdminAccount>()
  const password = useOpened<AdminAccount>()
  const grant = useOpened<AdminAccount>()
  const binding = useOpened<Binding>()
  const row = useRowActions(binding.open)

  function buttonsOf(account: AdminAccount) {
    if (account.username === 'admin')
      return (
        <View className="pr-2">
          <Tag text="主账号" tone="brand" />
        </View>
      )
    const isMaster = account.account_type === 'region_master'
    const isBuiltin = account.is_builtin === true
    return (
      <>
        {isMaster ? (
          <Button kind="text" label="子后台" onPress={() => grant.open(account)} />
        ) : null}
        {isReadonly ? null : (
          <>
            {isMaster && !isBuiltin ? (
              <Button
                kind="danger"
                label="删除"
                disabled={row.isBusy}
                onPress={() => row.deleteCity(account)}
              />
            ) : null}
            <Button kind="text" label="编辑" onPress={() => edited.open(account)} />
            <Button kind="text" label="设置密码" onPress={() => password.open(account)} />
            <Button
              kind="text"
              label={account.wx_openid ? '解绑微信' : '绑定微信'}
              disabled={row.isWechatBusy}
              onPress={() => row.toggleWechat(account)}
            />
            {/* Nobody locks himself out. */}
            {account.id === profile?.id ? null : (
              <Button
                kind={isActive(account) ? 'danger' : 'text'}
                label={isBuiltin ? '内置·不可停用' : isActive(account) ? '禁用' : '启用'}
                disabled={row.isBusy || isBuiltin}
                onPress={() => row.toggleStatus(account)}
              />
            )}
          </>
        )}
      </>
    )
  }

  const emergency: Column<AdminAccount> = {
    title: '密码应急登录',
    width: 110,
    cell: (account) => (
      <Toggle
        label={`${account.name} 密码应急登录`}
        value={account.allow_password_emergency === true}
        disabled={row.isBusy}
        onChange={() => row.toggleEmergency(account)}
      />
    ),
  }
  const columns: Column<AdminAccount>[] = [
    { title: '账号', width: 420, main: true, cell: (account) => <Holder account={account} /> },
    ...(isReadonly ? [] : [emergency]),
    {
      title: '操作',
      width: 400,
      align: 'end',
      cell: (account) => <View className="-mr-2 flex-row flex-wrap">{buttonsOf(account)}</View>,
    },
  ]

  return (
    <Section
      title="后台账号管理"
      beside={
        <>
          <Line tone="muted">{`${accounts.length} 个账号`}</Line>
          <Chips label="状态" choices={STATUS_FILTERS} value={filter} onChange={setFilter} />
          {isReadonly ? null : (
            <View className="ml-auto flex-row gap-2">
              <EmergencyBatch accounts={accounts} />
              <Button label="新增账号" icon="plus" onPress={() => setAdding(true)} />
            </View>
          )}
        </>
      }
    >
      {accounts.length === 0 ? (
        <EmptyState title="暂无后台账号" />
      ) : (
        <View className="-mx-4 -mb-4">
          <PlainTable
            label="后台账号"
            columns={columns}
            rows={accounts.filter((account) => isListed(account, filter))}
          />
        </View>
      )}
      {isAdding ? <NewAccountDialog onClose={() => setAdding(false)} /> : null}
      {edited.item ? <EditAccountDialog account={edited.item} onClose={edited.close} /> : null}
      {password.item ? <PasswordDialog account={password.item} onClose={password.close} /> : null}
      {grant.item ? (
        <SubBackendDialog grant={grant.item} accounts={accounts} onClose={grant.close} />
      ) : null}
      {binding.item ? <WechatDialog {...binding.item} onClose={binding.close} /> : null}
    </Section>
  )
}

function Holder({ account }: { account: AdminAccount }) {
  return (
    <>
      <Inline>
        <Line strong>{account.name}</Line>
        <Line tone="muted">{`@${account.username}`}</Line>
        {badgesOf(account).map((badge) => (
          <Tag key={badge.text} {...badge} />
        ))}
      </Inline>
      <Line quiet>{placeLine(account)}</Line>
    </>
  )
}
