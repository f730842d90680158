import { type Action, dotted, EmptyState, Lane, Lanes, Loaded, useOpened } from '@/console/kit'
import { consolePath, isAdministrator, useInspect, useOpens } from '@/console/shell'
import { ApiError } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { Path } from '@/core/router/safe-router'
import { dialPhone } from '@/core/shell/open-external'
import { useAuth } from '@/session/auth-context'
import { LocationPanels } from '../location/location-panel'
import { type AccountChange, changeAccount, logCall, userDetail } from '../user-requests'
import type { FamilyUserDetail } from '../user-types'
import { BanDialog } from './ban-dialog'
import { Basics, Orders, Rights, Words } from './user-sections'

/** A family's account as its page and its drawer read it, and what may be done to it. */
export function useFamilyAccount(id: number) {
  const { isReadonly } = useInspect()
  const { profile } = useAuth()
  // A city reads the accounts of its families; only headquarters' administrators change them.
  const mayChange = !isReadonly && isAdministrator(profile)
  const query = useScreenQuery({ ...userDetail(id), enabled: id > 0 })
  const isMissing = !id || (query.error instanceof ApiError && query.error.status === 404)
  const user = isMissing ? undefined : query.data
  const banning = useOpened<FamilyUserDetail['base']>()
  const post = useAction((change: AccountChange) => changeAccount(id, change), {
    done: { title: '成功', text: '操作已生效' },
    failed: { title: '操作失败', otherwise: '请求失败' },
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
      return mayChange ? [{ ...atOnce('恢复账号', 'reactivate'), kind: 'primary' }] : []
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
    if (!mayChange) return dial
    return [
      ...dial,
      rights.account_status === 'banned'
        ? { ...atOnce('解封账号', 'unban'), kind: 'primary' }
        : { label: '封禁账号', kind: 'destructive', onPress: () => banning.open(base) },
      atOnce('重置登录密码', 'reset-login'),
    ]
  }

  return { id, query, isMissing, banning, post, actions: user && actionsOf(user) }
}

type Props = { account: ReturnType<typeof useFamilyAccount>; onLeave: (to: Path) => void }

export function FamilyAccount({ account, onLeave }: Props) {
  const { id, query, isMissing, banning, post } = account
  const opens = useOpens()
  if (isMissing) return <EmptyState icon="user" title="用户不存在" />
  return (
    <>
      <Loaded query={query}>
        {({ base, rights, orders, complaints }) => (
          <Lanes>
            <Lane width={460}>
              <Basics base={base} />
              <LocationPanels user={base} />
            </Lane>
            <Lane width={460}>
              <Rights rights={rights} />
              <Orders
                orders={orders}
                onDispatch={
                  opens('/admin/orders') ? () => onLeave(consolePath('/admin/orders')) : undefined
                }
              />
              <Words complaints={complaints} ratings={orders.recent_ratings} />
            </Lane>
          </Lanes>
        )}
      </Loaded>
      {banning.item && (
        <BanDialog
          who={dotted(banning.item.real_name || banning.item.nickname, `ID ${id}`)}
          busy={post.isBusy}
          onBan={post.run}
          onClose={banning.close}
        />
      )}
    </>
  )
}
