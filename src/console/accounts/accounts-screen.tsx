import { ConsolePage, Loaded } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { accountList } from './account-requests'
import { AccountList } from './list/account-list'
import { RoleCards } from './list/role-cards'
import { PermissionMatrix } from './matrix/permission-matrix'

export function AdminAccountsScreen() {
  const list = useScreenQuery(accountList)
  return (
    <ConsolePage
      title="授权管理"
      subtitle="城市运营企业注册实名审核 · 功能权限授予（城市后台的一切权限由总部授权）"
    >
      <Loaded query={list}>
        {(accounts) => (
          <>
            <RoleCards />
            <AccountList accounts={accounts} />
            <PermissionMatrix accounts={accounts} readAt={list.dataUpdatedAt} />
          </>
        )}
      </Loaded>
    </ConsolePage>
  )
}
