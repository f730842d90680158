import {
  type Action,
  ConsolePage,
  dotted,
  EmptyState,
  Lane,
  Lanes,
  Loaded,
  useOpened,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { ApiError, failureText } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { dialPhone } from '@/core/shell/open-external'
import { LocationPanels } from '../location/location-panel'
import { type AccountChange, changeAccount, logCall, userDetail } from '../user-requests'
import type { FamilyUserDetail } from '../user-types'
import { BanDialog } from './ban-dialog'
import { Basics, Orders, Rights, Words } from './user-sections'

const PARAMS = { id: asId }

export function AdminUserDetailScreen() {
  const { id = 0 } = useSafeSearchParams(PARAMS)
  return <UserPage key={id} id={id} />
}

function UserPage({ id }: { id: number }) {
  const router = useSafeRouter()
  const { isReadonly } = useInspect()
  const query = useScreenQuery({ ...userDetail(id), enabled: id > 0 })
  const isMissing = !id || (query.error instanceof ApiError && query.error.status === 404)
  const user = isMissing ? undefined : query.data
  const banning = useOpened<FamilyUserDetail['base']>()
  const post = useAction((change: AccountChange) => changeAccount(id, change), {
    done: { title: '成功', text: '操作已生效' },
    failed: (error) => ({ title: '操作失败', text: failureText(error, '请求失败') }),
    onDone: banning.close,
  })
  const call = useAction(() => logCall(id), { failed: () => {} })

  function actionsOf({ base, rights }: FamilyUserDetail): Action[] {
    const atOnce = (label: string, action: 'unban' | 'reset-login' | 'reactivate'): Action => ({
      label,
      busy: post.input?.action === action,
      disabled: post.isBusy,
      onPress: () => post.run({ action }),
    })
    if (rights.is_deleted) {
      return isReadonly ? [] : [{ ...atOnce('恢复账号', 'reactivate'), kind: 'primary' }]
    }
    const { phone_full } = base
    const dial: Action[] = phone_full
      ? [
          {
            label: '拨打用户电话',
            icon: 'phone',
            onPress() {
              dialPhone(phone_full)
              void call.run()
            },
          },
        ]
      : []
    if (isReadonly) return dial
    return [
      ...dial,
      rights.account_status === 'banned'
        ? { ...atOnce('解封账号', 'unban'), kind: 'primary' }
        : { label: '封禁账号', kind: 'destructive', onPress: () => banning.open(base) },
      atOnce('重置登录密码', 'reset-login'),
    ]
  }

  return (
    <ConsolePage
      title="家属用户详情"
      onBack={() => router.backOr('/admin/dashboard')}
      actions={user && actionsOf(user)}
    >
      {isMissing ? (
        <EmptyState icon="user" title="用户不存在" />
      ) : (
        <Loaded query={query}>
          {({ base, rights, orders, complaints }) => (
            <Lanes>
              <Lane width={460}>
                <Basics base={base} />
                <LocationPanels user={base} />
              </Lane>
              <Lane width={460}>
                <Rights rights={rights} />
                <Orders orders={orders} onDispatch={() => router.replace('/admin/orders')} />
                <Words complaints={complaints} ratings={orders.recent_ratings} />
              </Lane>
            </Lanes>
          )}
        </Loaded>
      )}
      {banning.item && (
        <BanDialog
          who={dotted(banning.item.real_name || banning.item.nickname, `ID ${id}`)}
          busy={post.isBusy}
          onBan={post.run}
          onClose={banning.close}
        />
      )}
    </ConsolePage>
  )
}
