import { Drawer } from '@/console/kit'
import { useSafeRouter } from '@/core/router/safe-router'
import { FamilyAccount, useFamilyAccount } from './family-account'

/** A family in a drawer: the branch console has no page for it. */
export function UserDetailDrawer({ id, onClose }: { id: number; onClose: () => void }) {
  const router = useSafeRouter()
  const account = useFamilyAccount(id)
  return (
    <Drawer title="家属用户详情" actions={account.actions} onClose={onClose}>
      <FamilyAccount account={account} onLeave={router.push} />
    </Drawer>
  )
}
