import { Navigator, useIsFocused } from 'expo-router'
import { useState } from 'react'
import { asFlag } from '@/core/router/params'
import { useAuth } from '@/session/auth-context'
import { isComputer } from '../browser'
import { AdminLogin } from '../login/admin-login'
import { PcOnlyNotice } from '../pc-only-notice'
import type { Namespace } from './admission'
import { ConsoleState } from './console-state'
import { Frame } from './frame'
import { useFrontPage } from './open-pages'
import { PageStack } from './page-stack'

// The two login pages. Both admit every account: the frame leads it on to its own console.
const LOGINS = {
  admin: { title: '管理后台', subtitle: '总部与分公司工作人员登录' },
  branch: {
    title: '分公司管理后台',
    subtitle: '城市分公司工作人员登录',
    footerLink: { text: '还没有账号？申请分公司入驻', href: '/branch-register' },
  },
} as const

const HINT = '测试环境：获取验证码后将自动填入'

export const AdminLayout = () => <ConsoleLayout namespace="admin" />

export const BranchLayout = () => <ConsoleLayout namespace="branch" />

/**
 * The layout of a console. The navigator stands outside all that comes and goes: without it the
 * router forgets the path.
 */
function ConsoleLayout({ namespace }: { namespace: Namespace }) {
  return (
    <Navigator router={PageStack}>
      <Gate namespace={namespace} />
    </Navigator>
  )
}

function Gate({ namespace }: { namespace: Namespace }) {
  // `NavigationContent` learns which page has the focus only by being drawn again.
  'use no memo'
  const { NavigationContent } = Navigator.useContext()
  // The REST client has one scope: a frame that lies under the other one holds nothing.
  const isInFront = useIsFocused()
  return <NavigationContent>{isInFront && <Session namespace={namespace} />}</NavigationContent>
}

function Session({ namespace }: { namespace: Namespace }) {
  const { isLoading, role, token } = useAuth()
  const page = useFrontPage(namespace)
  const session = role === 'admin' ? token : null

  // A login, a switch or a logout hands the open page to an account that never asked for it.
  const [held, setHeld] = useState({ session, isLoading, inheritedPage: '' })
  if (session !== held.session || isLoading !== held.isLoading) {
    setHeld({ session, isLoading, inheritedPage: held.isLoading ? '' : page.key })
  }

  if (!session) {
    if (!isComputer()) return <PcOnlyNotice />
    const notice = asFlag(page.expired) ? '登录已过期，请重新登录' : undefined
    return isLoading ? null : (
      <AdminLogin {...LOGINS[namespace]} accountHint={HINT} notice={notice} />
    )
  }
  return (
    <ConsoleState key={session} namespace={namespace} page={page}>
      {(settled, isLikely) => (
        <Frame
          namespace={namespace}
          path={page.path}
          settled={settled}
          isLikely={isLikely}
          isInherited={held.inheritedPage === page.key}
        />
      )}
    </ConsoleState>
  )
}
